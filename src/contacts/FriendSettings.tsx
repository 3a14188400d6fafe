import { useState } from 'react';
import { openRoute } from '../core/navigation/navigation';
import type { FriendBasicProfile } from '../im/people/friendApi';
import { type Friend, useFriendStore } from '../im/people/friendStore';
import { nameOf } from '../people/person';
import { confirm, ListRow, RowSection, SettingsRow, TextDialog, useAction } from '../ui';
import { ConversationSettings } from './ConversationSettings';
import { saveRemark, saveStar, unfriend } from './friendship';
import type { PersonalCard } from './recommend/personalCard';
import { BlockSwitch, ServerSwitch } from './ServerSwitch';

interface Props {
  friend: Friend;
  /** Missing while the server has not answered. */
  profile?: FriendBasicProfile | null;
  onUnfriended(): void;
}

/** What the user decides about a friend or customer, and about the conversation with them. */
export function FriendSettings({ friend, profile, onUnfriended }: Props) {
  const { userId } = friend;
  const isCustomer = useFriendStore(({ customers }) => customers.includes(friend));
  const [isNaming, setIsNaming] = useState(false);

  const rename = useAction((remark: string) => saveRemark(userId, remark), {
    failure: '保存备注失败',
    onDone: () => setIsNaming(false),
  });
  const removalTitle = isCustomer ? '删除客户' : '删除好友';
  const removal = useAction(unfriend, { failure: `${removalTitle}失败`, hasNotice: true });
  const askToUnfriend = async () => {
    const question = '删除后，你将不再收到对方的消息。确定删除吗？';
    if (!(await confirm(removalTitle, question, { confirmText: '删除', danger: true }))) return;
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
        {!isCustomer && (
          <ServerSwitch
            label="设为星标朋友"
            value={friend.starMark === 1}
            save={hasStar => saveStar(userId, hasStar)}
            failure="设置星标失败"
          />
        )}
      </RowSection>
      <ConversationSettings friendId={userId} />
      <RowSection>
        <BlockSwitch userId={userId} isBlocked={friend.status === 'blocked'} />
        <SettingsRow
          label="投诉"
          onPress={() => openRoute('Report', { userId, type: 0, source: 0 })}
        />
      </RowSection>
      <RowSection>
        <ListRow title={removalTitle} danger showChevron={false} onPress={askToUnfriend} />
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
