import { useEffect, useState } from 'react';
import { ownUserId } from '../../auth/ownUser';
import { syncEmitter } from '../../core/events';
import { logWarn } from '../../core/log';
import { type SessionRow, sessionDAO } from '../../storage';
import { useTCPConnection } from '../connection/coordinator';
import { findSession, type Peer } from './peer';

/**
 * A conversation as it is stored, and the user's say about it. Null while there is none, undefined
 * until that is known.
 */
export function useConversation({ id, isGroup }: Peer) {
  const { syncSessionPreference } = useTCPConnection();
  const [session, setSession] = useState<SessionRow | null>();
  useEffect(() => {
    const read = () =>
      void findSession({ id, isGroup }, ownUserId()).then(setSession, error =>
        logWarn('[useConversation] Failed to read the conversation:', error),
      );
    read();
    return syncEmitter.on('sessionsChanged', read);
  }, [id, isGroup]);

  /** Stored here first, then told to the server. */
  async function setPreference(name: 'top' | 'mute', isOn: boolean) {
    // A press can come before the first reading.
    const stored = await findSession({ id, isGroup }, ownUserId());
    if (!stored) return;
    const value = isOn ? 1 : 0;
    await (name === 'top' ? sessionDAO.updateTop : sessionDAO.updateMute)(stored.id, value);
    syncSessionPreference({ [isGroup ? 'groupId' : 'friendId']: id, [name]: value });
    syncEmitter.emit('sessionsChanged');
  }
  return { session, setPreference };
}
