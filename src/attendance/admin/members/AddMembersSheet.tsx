import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  AppText,
  BottomSheet,
  Button,
  Checkbox,
  Empty,
  QueryList,
  SearchInput,
  useAction,
  useNewest,
} from '../../../ui';
import { spacing } from '../../../ui/theme/theme';
import { attendanceApi } from '../../attendanceApi';
import { candidatesQuery, reloadMembers } from '../queries';
import { SheetButtons } from '../SheetForm';
import { areAllIn, matching, SEARCH_HINT, toggle } from './selection';
import { UserRow } from './UserRow';

interface AddMembersSheetProps {
  groupId: string;
  memberIds: readonly string[];
  onAdded(): void;
  onClose(): void;
}

export function AddMembersSheet({ groupId, memberIds, onAdded, onClose }: AddMembersSheetProps) {
  const candidates = useQuery(candidatesQuery(memberIds));
  const [search, setSearch] = useState('');
  const [selection, setSelection] = useState<readonly string[]>([]);
  const press = useNewest((userId: string) => setSelection(toggle(selection, [userId])));
  const shownIds = matching(candidates.data ?? [], search).map(({ userId }) => userId);

  const add = async () => {
    await attendanceApi.addAdminGroupMembers(groupId, selection);
    void reloadMembers(groupId);
  };
  const adding = useAction(add, { failure: '添加成员失败', onDone: onAdded });

  return (
    <BottomSheet visible isTall title="添加成员" onClose={onClose}>
      <View style={styles.tools}>
        <SearchInput
          accessibilityLabel="搜索可添加成员"
          placeholder={SEARCH_HINT}
          value={search}
          onChangeText={setSearch}
        />
        <View style={styles.countLine}>
          <Checkbox
            label="全选"
            accessibilityLabel="全选可添加成员"
            checked={areAllIn(selection, shownIds)}
            onChange={() => setSelection(toggle(selection, shownIds))}
          />
          <AppText variant="subhead" tone="tertiary">
            {`已选 ${selection.length} 人`}
          </AppText>
        </View>
      </View>
      <QueryList
        query={candidates}
        failure={{ otherwise: '获取可添加成员失败' }}
        keyOf={user => user.userId}
        search={search}
        arrange={all => matching(all, search)}
        renderItem={user => (
          <UserRow user={user} checked={selection.includes(user.userId)} onPress={press} />
        )}
        empty={<Empty title={search ? '未找到匹配用户' : '所有用户已加入该考勤组'} />}
      />
      <SheetButtons>
        <Button type="secondary" title="取消" onPress={onClose} />
        <Button
          title={adding.isBusy ? '添加中…' : '添加'}
          accessibilityLabel="确认添加成员"
          disabled={selection.length === 0 || adding.isBusy}
          onPress={() => adding.run()}
        />
      </SheetButtons>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  tools: { gap: spacing.space2, paddingHorizontal: spacing.space4 },
  countLine: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
