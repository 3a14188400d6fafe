import { StackActions, useNavigation } from '@react-navigation/native';
import { type ReactNode, useState } from 'react';
import { useAuthStore } from '../auth/authStore';
import type { ScreenProps } from '../core/navigation/routes';
import { createGroup, inviteToGroup } from '../im/groups/groupCommands';
import { findFriend } from '../im/people/friendStore';
import { FriendPicker } from '../people/FriendPicker';
import { type Person, usePersonaIds } from '../people/person';
import { showAlert } from '../platform/dialogs/alert';
import { AboveKeyboard, Empty, ListRow, Screen } from '../ui';
import { Icon } from '../ui/icons/Icon';
import { SelectionBar } from './SelectionBar';
import { useGroup, useGroupCommand } from './useGroup';

export function GroupMemberPickerScreen(props: ScreenProps<'GroupMemberPicker'>) {
  return props.mode === 'invite' ? <Invitation {...props} /> : <GroupCreateScreen />;
}

export function GroupCreateScreen() {
  const navigation = useNavigation();
  const create = useGroupCommand(createGroup, '创建群失败', {
    onDone(group) {
      if (group) {
        const room = { sessionId: group.id, name: group.groupName, isGroup: true };
        return navigation.dispatch(StackActions.replace('ChatRoom', room));
      }
      showAlert('已创建群聊', '请下拉刷新会话列表查看');
      navigation.goBack();
    },
  });
  return (
    <MemberPicker
      isBusy={create.isBusy}
      onSubmit={members =>
        create.run({
          groupName: firstName(members),
          members,
          isPublic: 0,
          allowInvites: 1,
          forbidden: 0,
        })
      }
      header={
        <ListRow
          title="面对面建群"
          leading={<Icon name="radar" />}
          onPress={() => navigation.navigate('FaceToFaceGroup')}
        />
      }
    />
  );
}

function Invitation(props: { groupId: string; existingMemberIds: readonly string[] }) {
  const { groupId, existingMemberIds } = props;
  const navigation = useNavigation();
  // The screen before may have been left before it had them.
  const { members } = useGroup(groupId);
  const invite = useGroupCommand(inviteToGroup, '邀请失败', {
    onDone(afterwards, _, invited) {
      const joined = afterwards.filter(({ status }) => status === 1).map(({ userId }) => userId);
      if (invited.every(userId => joined.includes(userId))) showAlert('邀请成功');
      else showAlert('邀请已发送', '对方尚未加入群聊，可能需要确认');
      navigation.goBack();
    },
  });
  return (
    <MemberPicker
      memberIds={members.length > 0 ? members.map(({ userId }) => userId) : existingMemberIds}
      isBusy={invite.isBusy}
      onSubmit={userIds => invite.run(groupId, userIds)}
    />
  );
}

interface MemberPickerProps {
  /** Who is in the group already. */
  memberIds?: readonly string[];
  header?: ReactNode;
  isBusy: boolean;
  /** With one at least, in the order in which they were picked. */
  onSubmit(userIds: string[]): void;
}

function MemberPicker({ memberIds, header, isBusy, onSubmit }: MemberPickerProps) {
  const personaIds = usePersonaIds();
  const [picks, setPicks] = useState<Person[]>([]);
  const userIds = picks.map(({ userId }) => userId).filter(id => !memberIds?.includes(id));
  return (
    <Screen safeArea={false}>
      <AboveKeyboard>
        <FriendPicker
          hiddenIds={personaIds}
          selected={picks}
          onChange={setPicks}
          lockedIds={memberIds}
          lockedLabel="已在群"
          empty={<Empty title="暂无好友" />}
          header={header}
        />
        <SelectionBar userIds={userIds} label="确定" isBusy={isBusy} onSubmit={onSubmit} />
      </AboveKeyboard>
    </Screen>
  );
}

/** Everybody will read it, so it has the friends' own names and not what the user calls them. */
function firstName(members: readonly string[]): string {
  const { user } = useAuthStore.getState();
  const names = members.slice(0, 2).map(id => {
    const friend = findFriend(id);
    return friend?.nickname || friend?.name || id;
  });
  return [user?.nickname || user?.name || '我', ...names].join('、');
}
