import { useEffect, useState } from 'react';
import { ownUserId } from '../auth/ownUser';
import { syncEmitter } from '../core/events';
import { logWarn } from '../core/log';
import { useTCPConnection } from '../im/connection/coordinator';
import { type SessionRow, sessionDAO } from '../storage';
import { RowSection, SwitchRow } from '../ui';

/**
 * Pinning and muting the conversation with a friend. Both are stored here first, and reach the
 * server when there is a connection.
 */
export function ConversationSettings({ friendId }: { friendId: string }) {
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
    <RowSection>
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
    </RowSection>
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
