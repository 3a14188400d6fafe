import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { dropFromList } from '../../../core/query/dropFromList';
import { onDeviceClock } from '../../../core/time/beijingTime';
import {
  AppText,
  BottomSheet,
  Button,
  confirm,
  Empty,
  QueryList,
  SearchInput,
  Tag,
  TextButton,
  useAction,
  useNewest,
} from '../../../ui';
import { spacing } from '../../../ui/theme/theme';
import { attendanceApi } from '../../attendanceApi';
import { membersQuery } from '../queries';
import type { AttendanceGroup, AttendanceGroupMember } from '../records';
import { SheetButtons } from '../SheetForm';
import { AddMembersSheet } from './AddMembersSheet';
import { matching, SEARCH_HINT, toggle } from './selection';
import { UserRow } from './UserRow';

const ENABLED = <Tag text="启用" tone="success" />;
const DISABLED = <Tag text="停用" tone="quiet" />;

export function MembersSheet({ group, onClose }: { group: AttendanceGroup; onClose(): void }) {
  const query = membersQuery(group.id);
  const members = useQuery(query);
  const [search, setSearch] = useState('');
  const [selection, setSelection] = useState<readonly string[]>([]);
  const [isAdding, setIsAdding] = useState(false);
  const memberIds = members.data?.map(({ userId }) => userId) ?? [];

  const removal = useAction(
    async (userIds: readonly string[]) => {
      await attendanceApi.removeAdminGroupMembers(group.id, userIds);
      dropFromList<AttendanceGroupMember>(query.queryKey, one => userIds.includes(one.userId));
      setSelection(selected => selected.filter(userId => !userIds.includes(userId)));
    },
    { failure: '移除成员失败' },
  );
  const askToRemove = async () => {
    const question = `确定移除选中的 ${selection.length} 名成员吗？`;
    if (await confirm('确认移除', question, { confirmText: '确定移除', danger: true })) {
      await removal.run(selection);
    }
  };

  const press = useNewest((userId: string) => setSelection(toggle(selection, [userId])));
  const drawRow = (member: AttendanceGroupMember) => (
    <UserRow
      user={member}
      checked={selection.includes(member.userId)}
      tag={member.enabledMark === 1 ? ENABLED : DISABLED}
      note={`用户 ID：${member.userId} · 加入时间：${onDeviceClock(member.creatorTime ?? '-')}`}
      onPress={press}
    />
  );

  return (
    <BottomSheet visible isTall subject={group.name} title="成员管理" onClose={onClose}>
      <View style={styles.tools}>
        <SearchInput
          accessibilityLabel="成员搜索"
          placeholder={SEARCH_HINT}
          value={search}
          onChangeText={setSearch}
        />
        <View style={styles.countLine}>
          <AppText variant="subhead" tone="tertiary">
            {members.data && `共 ${memberIds.length} 名成员`}
          </AppText>
          <TextButton
            danger
            title={selection.length > 0 ? `批量移除 (${selection.length})` : '批量移除'}
            accessibilityLabel="批量移除成员"
            disabled={selection.length === 0}
            loading={removal.isBusy}
            onPress={askToRemove}
          />
        </View>
      </View>
      <QueryList
        query={members}
        failure={{ otherwise: '获取考勤组成员失败' }}
        keyOf={member => member.userId}
        search={search}
        arrange={all => matching(all, search, { byId: true })}
        renderItem={drawRow}
        empty={<Empty title={search ? '未找到匹配成员' : '暂无考勤组成员'} />}
      />
      <SheetButtons>
        <Button type="secondary" title="添加成员" onPress={() => setIsAdding(true)} />
        <Button title="完成" onPress={onClose} />
      </SheetButtons>
      {isAdding && (
        <AddMembersSheet
          groupId={group.id}
          memberIds={memberIds}
          onAdded={() => {
            setIsAdding(false);
            setSearch('');
            setSelection([]);
          }}
          onClose={() => setIsAdding(false)}
        />
      )}
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  tools: { gap: spacing.space2, paddingHorizontal: spacing.space4 },
  countLine: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
