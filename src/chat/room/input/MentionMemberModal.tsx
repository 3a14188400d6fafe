import { memo, useEffect, useEffectEvent, useMemo, useState } from 'react';
import { FlatList, Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import { ownUserId } from '../../../auth/ownUser';
import { messageOf } from '../../../core/errors';
import type { Mention } from '../../../core/messages/kinds';
import { type GroupMember, useGroupStore } from '../../../im/groups/groupStore';
import { loadGroupMembers } from '../../../im/groups/groupSync';
import { nameInGroup } from '../../../im/groups/groups';
import { isApplicationBotUser } from '../../../im/people/bots';
import { showAlert } from '../../../platform/dialogs/alert';
import { keyboard } from '../../../platform/input/keyboard';
import {
  AppText,
  type AppTheme,
  Avatar,
  BottomSheet,
  Button,
  IconButton,
  ListRow,
  SearchInput,
  SectionHeader,
  useNewest,
  useSearchedList,
  useThemedStyles,
} from '../../../ui';
import { chosen, subheading } from '../../../ui/accessibility';
import { SelectionMark } from '../../SelectionMark';
import {
  mentionOf,
  pickerRows,
  type RecentMention,
  readRecentMentions,
  rememberMentions,
} from './mentionMembers';

interface Props {
  groupId: string;
  /** The search begins with this text, and begins anew when it changes. */
  searchText: string;
  onSelect(mentions: Mention[]): void;
  onClose(): void;
}

const TITLE = '选择提醒的人';

/** Open from its first draw on; its owner takes it away when it calls `onClose`. */
export function MentionMemberModal(props: Props) {
  const { groupId, searchText, onClose } = props;
  const members = useGroupStore(({ groupMembers }) => groupMembers[groupId]);
  const giveUp = useEffectEvent((error: unknown) => {
    showAlert('加载群成员失败', messageOf(error, '网络异常，请稍后重试'));
    onClose();
  });
  // In the order they were picked; null while one tap is enough. Not within the sheet, which an iPhone
  // takes away for as long as a call rings.
  const [selected, setSelected] = useState<readonly string[] | null>(null);
  const [begunWith, setBegunWith] = useState(searchText);
  if (begunWith !== searchText) {
    setBegunWith(searchText);
    setSelected(null);
  }
  const isKnown = members !== undefined;
  useEffect(() => {
    if (!isKnown) loadGroupMembers(groupId).catch(giveUp);
  }, [isKnown, groupId]);
  return (
    <BottomSheet visible title={TITLE} showHeader={false} onClose={onClose}>
      <Picker
        key={searchText}
        {...props}
        members={members}
        selected={selected}
        onSelectedChange={setSelected}
      />
    </BottomSheet>
  );
}

interface PickerProps extends Props {
  /** Undefined while they are being loaded. */
  members: readonly GroupMember[] | undefined;
  selected: readonly string[] | null;
  onSelectedChange(selected: readonly string[] | null): void;
}

function Picker(props: PickerProps) {
  const { members, groupId, searchText, selected, onSelectedChange, onSelect, onClose } = props;
  const styles = useThemedStyles(createStyles);
  const { height } = useWindowDimensions();
  const [query, setQuery] = useState(searchText);
  const [recent, setRecent] = useState<readonly RecentMention[]>([]);
  useEffect(() => void readRecentMentions().then(setRecent), []);

  const rows = useMemo(
    () => pickerRows({ members: members ?? [], ownId: ownUserId(), groupId, recent, query }),
    [members, groupId, recent, query],
  );

  const report = (userIds: readonly string[]) => {
    const picked = userIds.flatMap(id => members?.find(({ userId }) => userId === id) ?? []);
    void rememberMentions(groupId, picked);
    if (picked.length > 0) onSelect(picked.map(mentionOf));
    onClose();
  };
  const press = useNewest(({ userId }: GroupMember) => {
    if (!selected) report([userId]);
    else if (selected.includes(userId)) onSelectedChange(selected.filter(id => id !== userId));
    else onSelectedChange([...selected, userId]);
  });

  const pressOnlyMatch = () => {
    const [row] = rows;
    if (rows.length === 1 && row?.kind === 'member') press(row.member);
  };

  return (
    <View style={{ flexShrink: 1, height: height * 0.7 }}>
      <View style={styles.header}>
        <IconButton icon="chevron-down" accessibilityLabel={`关闭${TITLE}`} onPress={onClose} />
        <AppText variant="headline" {...subheading} style={styles.title}>
          {TITLE}
        </AppText>
        <Pressable
          accessibilityRole="button"
          {...chosen(selected !== null)}
          onPress={() => onSelectedChange(selected ? null : [])}
          style={styles.mode}
        >
          <AppText variant="callout" style={selected && styles.activeMode}>
            多选
          </AppText>
        </Pressable>
      </View>
      <View style={styles.search}>
        <SearchInput
          value={query}
          onChangeText={setQuery}
          onSubmitEditing={pressOnlyMatch}
          autoFocus={keyboard.hasKeys()}
        />
      </View>
      <FlatList
        {...useSearchedList(query)}
        data={rows}
        keyExtractor={row => row.key}
        extraData={selected}
        style={styles.list}
        renderItem={({ item: row }) =>
          row.kind === 'header' ? (
            <View style={styles.section}>
              <SectionHeader title={row.title} />
            </View>
          ) : (
            <MemberRow
              member={row.member}
              isSelected={selected?.includes(row.member.userId)}
              onPress={press}
            />
          )
        }
        ListEmptyComponent={
          <AppText variant="subhead" tone="tertiary" style={styles.empty}>
            {members ? '无匹配成员' : '加载中...'}
          </AppText>
        }
      />
      {selected && (
        <View style={styles.footer}>
          <Button title="取消" type="secondary" containerStyle={styles.button} onPress={onClose} />
          <Button
            title={`确定(${selected.length}人)`}
            disabled={selected.length === 0}
            containerStyle={styles.button}
            onPress={() => report(selected)}
          />
        </View>
      )}
    </View>
  );
}

interface MemberRowProps {
  member: GroupMember;
  /** Undefined where one tap is enough. */
  isSelected: boolean | undefined;
  onPress(member: GroupMember): void;
}

const MemberRow = memo(function MemberRow({ member, isSelected, onPress }: MemberRowProps) {
  const { userId, remarkName, userNickname, userAvatar, roleId } = member;
  const details = [
    isApplicationBotUser(userId, roleId) && '应用机器人',
    remarkName && userNickname && remarkName !== userNickname && `昵称：${userNickname}`,
  ];
  return (
    <ListRow
      title={nameInGroup(member)}
      subtitle={details.filter(Boolean).join('\n')}
      leading={<Avatar source={{ uri: userAvatar }} name={nameInGroup(member)} />}
      trailing={isSelected !== undefined && <SelectionMark isSelected={isSelected} />}
      selected={isSelected}
      showChevron={false}
      onPress={() => onPress(member)}
    />
  );
});

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    header: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: spacing.space2 },
    title: { flex: 1, textAlign: 'center' },
    mode: { minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
    activeMode: { fontWeight: '700' },
    search: { paddingHorizontal: spacing.space4, paddingVertical: spacing.space2 },
    list: { flexShrink: 1, flexGrow: 1 },
    section: { paddingHorizontal: spacing.space4 },
    empty: { padding: spacing.space8, textAlign: 'center' },
    footer: { flexDirection: 'row', gap: spacing.space3, padding: spacing.space4 },
    button: { flex: 1 },
  });
