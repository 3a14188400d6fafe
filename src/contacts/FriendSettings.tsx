import { useMutation } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { ownUserId } from '../auth/ownUser';
import { useYouthModeRestriction } from '../core/device/youthModeRestriction';
import { explain } from '../core/errors';
import { syncEmitter } from '../core/events';
import { logWarn } from '../core/log';
import { openRoute } from '../core/navigation/navigation';
import { useTCPConnection } from '../im/connection/coordinator';
import type { FriendBasicProfile } from '../im/people/friendApi';
import type { Friend } from '../im/people/friendStore';
import { nameOf } from '../people/person';
import { showAlert } from '../platform/screen/alert';
import { type SessionRow, sessionDAO } from '../storage';
import {
  confirm,
  ListRow,
  SettingsRow,
  SettingsSection,
  SwitchRow,
  TextDialog,
  useAction,
} from '../ui';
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
  const { isFeatureAllowed } = useYouthModeRestriction();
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
      <SettingsSection>
        {isFeatureAllowed('CIRCLE') && (
          <SettingsRow label="个人圈子" onPress={() => openRoute('CircleUser', { userId })} />
        )}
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
          failureText={() => '设置星标失败'}
        />
      </SettingsSection>
      <ConversationSettings friendId={userId} />
      <SettingsSection>
        <ServerSwitch
          label="加入黑名单"
          value={friend.status === 'blocked'}
          save={isBlocked => saveBlocked(userId, isBlocked)}
          failureText={isBlocked => (isBlocked ? '加入黑名单失败' : '移除黑名单失败')}
        />
        <SettingsRow
          label="投诉"
          onPress={() => openRoute('Report', { userId, type: 0, source: 0 })}
        />
      </SettingsSection>
      <SettingsSection>
        <ListRow title="删除好友" danger showChevron={false} onPress={askToUnfriend} />
      </SettingsSection>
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
  /** What to say when this value could not be saved. */
  failureText(value: boolean): string;
}

/** Shows the new value while it is being saved, and the old one again when that fails. */
function ServerSwitch({ label, value, save, failureText }: ServerSwitchProps) {
  const change = useMutation({ mutationFn: save });
  return (
    <SwitchRow
      label={label}
      value={change.isPending ? change.variables : value}
      onValueChange={wanted => {
        if (change.isPending) return;
        change.mutate(wanted, {
          onError: error => showAlert('提示', explain(error, failureText(wanted))),
        });
      }}
    />
  );
}

/** Both are stored here first, and reach the server when there is a connection. */
function ConversationSettings({ friendId }: { friendId: string }) {
  const { syncSessionPreference } = useTCPConnection();
  const session = useSession(friendId);
  if (!session) return null;

  const save = async (setting: 'top' | 'mute', isOn: boolean) => {
    const value = isOn ? 1 : 0;
    const store = { top: sessionDAO.updateTop, mute: sessionDAO.updateMute }[setting];
    try {
      await store(session.id, value);
    } catch (error) {
      return logWarn(`Toggle ${setting} error:`, error);
    }
    syncSessionPreference({ friendId, [setting]: value });
    syncEmitter.emit('sessionsChanged');
  };
  return (
    <SettingsSection>
      <SwitchRow
        label="置顶聊天"
        value={session.is_top === 1}
        onValueChange={isOn => save('top', isOn)}
      />
      <SwitchRow
        label="消息免打扰"
        value={session.mute === 1}
        onValueChange={isOn => save('mute', isOn)}
      />
    </SettingsSection>
  );
}

/** Null while there is no conversation with this friend. */
function useSession(friendId: string): SessionRow | null {
  const [session, setSession] = useState<SessionRow | null>(null);
  useEffect(() => {
    const read = () =>
      void sessionDAO
        .getSessionByFriendId(ownUserId(), friendId)
        .then(setSession, error => logWarn('[contacts] Failed to read the conversation:', error));
    read();
    return syncEmitter.on('sessionsChanged', read);
  }, [friendId]);
  return session;
}
