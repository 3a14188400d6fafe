import { StackActions, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { FlatList, StyleSheet } from 'react-native';
import { ownUserId } from '../../auth/ownUser';
import type { ScreenProps } from '../../core/navigation/routes';
import {
  changeOwner,
  removeAdmin,
  removeGroupMember,
  setAdmin,
} from '../../im/groups/groupCommands';
import type { GroupMember } from '../../im/groups/groupStore';
import { roleOf } from '../../im/groups/role';
import { showAlert } from '../../platform/dialogs/alert';
import {
  AppText,
  type AppTheme,
  BackButton,
  confirm,
  QueryFallback,
  Screen,
  ScreenHeader,
  TextButton,
  useNewest,
  useThemedStyles,
} from '../../ui';
import { MissingGroup } from '../MissingGroup';
import { SelectionBar } from '../SelectionBar';
import { TRY_LATER, useGroup, useGroupCommand } from '../useGroup';
import { MemberRow } from './MemberRow';
import { tapOn } from './rules';

const TITLES = {
  view: '群成员',
  remove: '移除成员',
  setAdmin: '设置管理员',
  unsetAdmin: '撤销管理员',
};

const eachMember = { itemOf: (_groupId: string, userId: string) => userId, hasNotice: true };

export function GroupMembersScreen({ groupId, mode = 'view' }: ScreenProps<'GroupMembers'>) {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const { group, members, role, opening } = useGroup(groupId);
  const [ticked, setTicked] = useState<readonly string[]>([]);
  // Somebody may leave after they were ticked.
  const selected = ticked.filter(id => members.some(({ userId }) => userId === id));
  const goBack = () => navigation.goBack();
  const removal = useGroupCommand(removeGroupMember, '移除成员失败', { onDone: goBack });
  const promotion = useGroupCommand(setAdmin, '设置管理员失败', eachMember);
  const demotion = useGroupCommand(removeAdmin, '撤销管理员失败', eachMember);
  const transfer = useGroupCommand(changeOwner, '转让群主失败', {
    onDone: goBack,
    hasNotice: true,
  });

  const roleIn = (member: GroupMember) => roleOf(member.userId, group, [member]);

  const press = useNewest(async (member: GroupMember) => {
    const { userId, userNickname } = member;
    const tap = tapOn(roleIn(member), { mode, role });
    if (typeof tap === 'object') showAlert('提示', tap.refusal);
    else if (tap === 'open') navigation.navigate('UserProfile', { userId });
    else if (tap === 'select')
      setTicked(ids => (ids.includes(userId) ? ids.filter(id => id !== userId) : [...ids, userId]));
    else if (tap === 'removeAdmin') await demotion.run(groupId, userId);
    else if (await confirm('确认', `将 ${userNickname || userId} 设为管理员？`))
      await promotion.run(groupId, userId);
  });

  const handOver = useNewest(async ({ userId, userNickname }: GroupMember) => {
    const question = `确认转让群主给 ${userNickname || userId}？`;
    if (await confirm('转让群主', question, { danger: true })) await transfer.run(groupId, userId);
  });

  function renderMember({ item: member }: { item: GroupMember }) {
    const theirs = roleIn(member);
    const canSelect = tapOn(theirs, { mode, role }) === 'select';
    const isOwn = member.userId === ownUserId();
    return (
      <MemberRow
        member={member}
        groupRole={theirs}
        isOwn={isOwn}
        checked={canSelect ? selected.includes(member.userId) : undefined}
        onPress={press}
        onLongPress={role === 'owner' && !isOwn ? handOver : undefined}
      />
    );
  }

  const invite = () =>
    navigation.navigate('GroupMemberPicker', {
      mode: 'invite',
      groupId,
      existingMemberIds: members.map(({ userId }) => userId),
    });
  const beginRemoving = () =>
    navigation.dispatch(StackActions.push('GroupMembers', { groupId, mode: 'remove' }));

  return (
    <Screen safeArea={false}>
      <ScreenHeader
        title={TITLES[mode]}
        left={<BackButton />}
        right={
          group &&
          mode === 'view' && (
            <>
              <TextButton title="邀请" onPress={invite} />
              <TextButton title="移除" onPress={beginRemoving} />
            </>
          )
        }
      />
      {group ? (
        <FlatList
          data={members}
          keyExtractor={({ userId }) => userId}
          renderItem={renderMember}
          initialNumToRender={14}
          contentContainerStyle={styles.content}
          ListHeaderComponent={
            role === 'owner' && mode === 'view' && members.length > 1 ? (
              <AppText variant="footnote" tone="tertiary" style={styles.hint}>
                长按成员可转让群主
              </AppText>
            ) : undefined
          }
          ListEmptyComponent={
            <QueryFallback
              query={opening}
              failure={{ title: '加载群成员失败', otherwise: TRY_LATER }}
            />
          }
        />
      ) : (
        <MissingGroup opening={opening} />
      )}
      {group && mode === 'remove' && (
        <SelectionBar
          userIds={selected}
          label="移除"
          isBusy={removal.isBusy}
          onSubmit={userIds => removal.run(groupId, userIds)}
        />
      )}
    </Screen>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    content: { flexGrow: 1 },
    hint: { paddingHorizontal: spacing.space4, paddingVertical: spacing.space2 },
  });
