import { type ReactNode, useState } from 'react';
import { FlatList } from 'react-native';
import { latest } from '../../../core/async/latest';
import { explain } from '../../../core/errors';
import { enterpriseApi } from '../../../im/organizations/enterpriseApi';
import type { MemberCandidate } from '../../../im/organizations/records';
import { showAlert } from '../../../platform/dialogs/alert';
import { Avatar, Empty, useAction, useIsOpen, useSearchedList } from '../../../ui';
import { DialogFrame, type DialogProps, DialogSearch } from '../../parts/DialogFrame';
import { PickRow } from '../../parts/PickRow';

interface Props extends DialogProps {
  title: string;
  organizationId: string;
  /** Offered until a search takes their place. */
  suggested?: readonly MemberCandidate[];
  /** What "确定" answers while nobody is selected. */
  prompt: string;
  failureTitle: string;
  onPick(candidate: MemberCandidate): Promise<unknown>;
  /** Above the search field. */
  children?: ReactNode;
}

/** Picks one user. Whoever is selected stays so through later searches. */
export function CandidateDialog(props: Props) {
  const {
    organizationId,
    suggested = [],
    prompt,
    failureTitle,
    onPick,
    children,
    ...frame
  } = props;
  const [keyword, setKeyword] = useState('');
  const [selected, setSelected] = useState<MemberCandidate>();
  const { found, isSearching, search } = useCandidateSearch(organizationId);
  const pick = useAction(onPick, { failureTitle, failure: '请稍后重试', onDone: frame.onClose });

  return (
    <DialogFrame
      {...frame}
      action={{
        title: '确定',
        dimmed: !selected,
        loading: pick.isBusy,
        onPress: () => (selected ? pick.run(selected) : showAlert('提示', prompt)),
      }}
    >
      {children}
      <DialogSearch
        placeholder="搜索用户昵称/账号/手机号"
        accessibilityLabel="搜索用户"
        value={keyword}
        onChangeText={setKeyword}
        onSubmitEditing={() => search(keyword.trim())}
      />
      <FlatList
        {...useSearchedList(keyword)}
        data={found ?? suggested}
        keyExtractor={({ id }) => id}
        ListEmptyComponent={<Empty title={isSearching ? '搜索中...' : '输入关键词搜索用户'} />}
        renderItem={({ item: candidate }) => {
          const name = candidate.nickname || candidate.name;
          return (
            <PickRow
              title={name}
              subtitle={candidate.phone}
              leading={<Avatar source={{ uri: candidate.avatar }} name={name} size={36} circle />}
              selected={candidate.id === selected?.id}
              onPress={() => setSelected(candidate)}
            />
          );
        }}
      />
    </DialogFrame>
  );
}

/** A failure leaves what was found before, and a reply to an earlier search is dropped. */
function useCandidateSearch(organizationId: string) {
  const isOpen = useIsOpen();
  const [searches] = useState(latest);
  const [found, setFound] = useState<MemberCandidate[]>();
  const [isSearching, setIsSearching] = useState(false);

  async function search(keyword: string): Promise<void> {
    if (!keyword) return;
    const isNewest = searches.begin();
    const counts = () => isOpen() && isNewest();
    setIsSearching(true);
    try {
      const candidates = await enterpriseApi.searchCandidates(keyword, organizationId);
      if (counts()) setFound(candidates);
    } catch (error) {
      if (counts()) showAlert('搜索失败', explain(error, '请稍后重试'));
    }
    if (counts()) setIsSearching(false);
  }
  return { found, isSearching, search };
}
