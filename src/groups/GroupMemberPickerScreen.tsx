import { StackActions, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useAuthStore } from '../auth/authStore';
import type { ScreenProps } from '../core/navigation/routes';
import { createGroup, inviteToGroup } from '../im/groups/groupCommands';
import { useFriendStore } from '../im/people/friendStore';
import { FriendPicker } from '../people/PersonPicker';
import { type Person, usePersonaIds } from '../people/person';
import { showAlert } from '../platform/screen/alert';
import { Empty, ListRow, Screen } from '../ui';
import { Icon } from '../ui/icons/Icon';
import { SelectionBar } from './SelectionBar';
import { useGroupCommand } from './useGroup';

export function GroupCreateScreen() {
  return <GroupMemberPickerScreen mode="create" />;
}

export function GroupMemberPickerScreen(props: ScreenProps<'GroupMemberPicker'>) {
  const navigation = useNavigation();
  const personaIds = usePersonaIds();
  const [picks, setPicks] = useState<Person[]>([]);

  const create = useGroupCommand(createGroup, '创建群失败', group => {
    if (group) {
      const room = { sessionId: group.id, name: group.groupName, isGroup: true };
      return navigation.dispatch(StackActions.replace('ChatRoom', room));
    }
    showAlert('已创建群聊', '请下拉刷新会话列表查看');
    navigation.goBack();
  });
  const invite = useGroupCommand(inviteToGroup, '邀请失败', (members, _, invited) => {
    const joined = members.filter(({ status }) => status === 1).map(({ userId }) => userId);
    if (invited.every(userId => joined.includes(userId))) showAlert('邀请成功');
    else showAlert('邀请已发送', '对方尚未加入群聊，可能需要确认');
    navigation.goBack();
  });

  const submit = () => {
    const members = picks.map(({ userId }) => userId);
    if (members.length === 0) showAlert('提示', '至少选择 1 人');
    else if (props.mode === 'invite') void invite.run(props.groupId, members);
    else
      void create.run({
        groupName: firstName(members),
        members,
        isPublic: 0,
        allowInvites: 1,
        forbidden: 0,
      });
  };

  return (
    <Screen safeArea={false}>
      <FriendPicker
        hiddenIds={personaIds}
        selected={picks}
        onChange={setPicks}
        lockedIds={props.mode === 'invite' ? props.existingMemberIds : undefined}
        lockedLabel="已在群"
        placeholder="搜索好友"
        empty={<Empty title="暂无好友" />}
        header={
          props.mode === 'create' && (
            <ListRow
              title="面对面建群"
              leading={<Icon name="radar" />}
              onPress={() => navigation.dispatch(StackActions.replace('FaceToFaceGroup'))}
            />
          )
        }
      />
      <SelectionBar
        count={picks.length}
        label="确定"
        isBusy={create.isBusy || invite.isBusy}
        onPress={submit}
      />
    </Screen>
  );
}

/** Everybody will read it, so it has the friends' own names and not what the user calls them. */
function firstName(members: readonly string[]): string {
  const { user } = useAuthStore.getState();
  const names = members.slice(0, 2).map(id => {
    const friend = useFriendStore.getState().friends.find(({ userId }) => userId === id);
    return friend?.nickname || friend?.name || id;
  });
  return [user?.nickname || user?.name || '我', ...names].join('、');
}
