import { useState } from 'react';
import { openRoute } from '../core/navigation/navigation';
import type { FriendBasicProfile } from '../im/people/friendApi';
import type { Friend } from '../im/people/friendStore';
import { nameOf } from '../people/person';
import { confirm, ListRow, RowSection, SettingsRow, SwitchRow, TextDialog, useAction } from '../ui';
import { ConversationSettings } from './ConversationSettings';
import { saveBlocked, saveRemark, saveStar, unfriend } from './friendship';
import type { PersonalCard } from './recommend/personalCard';

interface Props {
  friend: Friend;
  /** Missing while the server has not answered. */
  profile?: FriendBasicProfile | null;
  onUnfriended(): void;
}

/** What the user decides about a friend and about the conversation with them. */
export function FriendSettings({ friend, profile, onUnfriended }: Props) {
  const { userId } = friend;
  const isBlocked = friend.status === 'blocked';
  const [isNaming, setIsNaming] = useState(false);

  const rename = useAction((remark: string) => saveRemark(userId, remark), {
    failure: '保存备注失败',
    onDone: () => setIsNaming(false),
  });
  const removal = useAction(unfriend, { failure: '删除好友失败' });
  const askToUnfriend = async () => {
    const question = '删除后，你将不再收到对方的消息。确定删除吗？';
    if (!(await confirm('删除好友', question, { confirmText: '删除', danger: true }))) return;
    if (await removal.run(userId)) onUnfriended();
  };

  return (
    <>
      <RowSection>
        <SettingsRow
          label="提醒列表"
          onPress={() =>
            openRoute('ReminderList', {
              conversationId: userId,
              conversationName: nameOf(friend),
            })
          }
        />
        <SettingsRow
          label="查找聊天记录"
          onPress={() =>
            openRoute('Search', { sessionId: userId, sessionName: nameOf(friend), isGroup: false })
          }
        />
        <SettingsRow
          label="设置备注、标签、描述"
          value={friend.remark}
          onPress={() => setIsNaming(true)}
        />
        <SettingsRow
          label="把他推荐给朋友"
          onPress={() => openRoute('RecommendToFriend', cardOf(friend, profile))}
        />
        <ServerSwitch
          label="设为星标朋友"
          value={friend.starMark === 1}
          save={hasStar => saveStar(userId, hasStar)}
          failure="设置星标失败"
        />
      </RowSection>
      <ConversationSettings friendId={userId} />
      <RowSection>
        <ServerSwitch
          label="加入黑名单"
          value={isBlocked}
          save={isOn => saveBlocked(userId, isOn)}
          failure={isBlocked ? '移除黑名单失败' : '加入黑名单失败'}
        />
        <SettingsRow
          label="投诉"
          onPress={() => openRoute('Report', { userId, type: 0, source: 0 })}
        />
      </RowSection>
      <RowSection>
        <ListRow title="删除好友" danger showChevron={false} onPress={askToUnfriend} />
      </RowSection>
      <TextDialog
        visible={isNaming}
        title="设置备注"
        initialText={nameOf(friend)}
        placeholder="请输入备注"
        maxLength={32}
        submitLabel="确定"
        onClose={() => setIsNaming(false)}
        onSubmit={rename.run}
      />
    </>
  );
}

/** Never with the remark, which is the user's own business. */
const cardOf = (friend: Friend, profile: Props['profile']): PersonalCard => ({
  userId: profile?.id,
  username: profile?.username || friend.userId,
  nickname: profile?.nickname || friend.nickname || friend.userId,
  avatar: profile?.avatar || friend.avatar,
  account: profile?.account,
});

interface ServerSwitchProps {
  label: string;
  value: boolean;
  save(value: boolean): Promise<void>;
  failure: string;
}

/** Shows the new value while it is being saved, and the old one again when that fails. */
function ServerSwitch({ label, value, save, failure }: ServerSwitchProps) {
  const [wanted, setWanted] = useState(value);
  const change = useAction(
    (isOn: boolean) => {
      setWanted(isOn);
      return save(isOn);
    },
    { failure },
  );
  return (
    <SwitchRow label={label} value={change.isBusy ? wanted : value} onValueChange={change.run} />
  );
}
