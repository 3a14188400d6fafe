import { StackActions, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import { dissolveGroup, modifyGroup, quitGroup } from '../../im/groups/groupCommands';
import { showAlert } from '../../platform/dialogs/alert';
import {
  type AppTheme,
  confirm,
  GroupedScreen,
  ListRow,
  RowSection,
  SettingsRow,
  TextDialog,
  useThemedStyles,
} from '../../ui';
import { MissingGroup } from '../MissingGroup';
import { useGroup, useGroupCommand } from '../useGroup';
import { GroupCard } from './GroupCard';
import { Management } from './Management';
import { MemberStrip } from './MemberStrip';
import { PersonalSettings } from './PersonalSettings';
import { usePreferences } from './preferences';

export function GroupInfoScreen({ groupId }: ScreenProps<'GroupInfo'>) {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const { group, members, role, opening } = useGroup(groupId);
  const preferences = usePreferences(groupId);
  const [isRenaming, setIsRenaming] = useState(false);
  const goHome = () => navigation.dispatch(StackActions.popToTop());
  const rename = useGroupCommand(modifyGroup, '修改群信息失败', {
    onDone: () => setIsRenaming(false),
  });
  const leaving = { onDone: goHome, hasNotice: true };
  const quit = useGroupCommand(quitGroup, '退出群失败', leaving);
  const dissolve = useGroupCommand(dissolveGroup, '解散群失败', leaving);
  if (!group) return <MissingGroup opening={opening} />;

  const beginRenaming = () =>
    role === 'member' ? showAlert('提示', '仅群主/管理员可修改群名') : setIsRenaming(true);
  const saveName = (groupName: string) =>
    groupName ? rename.run({ id: groupId, groupName }) : showAlert('提示', '群名不能为空');

  async function onQuit() {
    if (role === 'owner') return showAlert('提示', '群主请先转让群主或解散群');
    if (await confirm('退出群聊', '确认退出？', { confirmText: '退出', danger: true }))
      await quit.run(groupId);
  }
  async function onDissolve() {
    const answers = { confirmText: '解散', danger: true };
    if (await confirm('解散群聊', '解散后不可恢复，确认？', answers)) await dissolve.run(groupId);
  }

  return (
    <GroupedScreen safeArea={false}>
      <ScrollView contentContainerStyle={styles.content} keyboardShouldPersistTaps="handled">
        <GroupCard group={group} tag={preferences.tag} onPressName={beginRenaming} />
        <RowSection>
          <ListRow
            title="群聊名称"
            subtitle={group.groupName}
            showChevron={role !== 'member'}
            onPress={beginRenaming}
          />
          <SettingsRow
            label="群公告"
            value={group.announcement?.replace(/\s+/g, ' ') || '暂无公告'}
            onPress={() => navigation.navigate('GroupAnnouncement', { groupId })}
          />
        </RowSection>
        <MemberStrip
          group={group}
          members={members}
          onRetry={opening.isError && members.length === 0 ? () => opening.refetch() : undefined}
        />
        <RowSection>
          <SettingsRow
            label="查找聊天记录"
            onPress={() =>
              navigation.navigate('Search', {
                sessionId: groupId,
                sessionName: group.groupName || '群聊',
                isGroup: true,
              })
            }
          />
          <SettingsRow
            label="提醒列表"
            onPress={() =>
              navigation.navigate('ReminderList', {
                conversationId: groupId,
                conversationName: group.groupName || '群聊',
              })
            }
          />
        </RowSection>
        <PersonalSettings groupId={groupId} members={members} preferences={preferences} />
        {role !== 'member' && <Management group={group} isOwner={role === 'owner'} />}
        <RowSection>
          <ListRow title="退出群聊" danger showChevron={false} onPress={onQuit} />
          {role === 'owner' && (
            <ListRow title="解散群聊" danger showChevron={false} onPress={onDissolve} />
          )}
        </RowSection>
      </ScrollView>
      <TextDialog
        visible={isRenaming}
        title="修改群名"
        placeholder="输入新群名"
        initialText={group.groupName}
        maxLength={30}
        submitLabel="保存"
        onClose={() => setIsRenaming(false)}
        onSubmit={saveName}
      />
    </GroupedScreen>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    content: { padding: spacing.space4, paddingBottom: spacing.space8, gap: spacing.space4 },
  });
