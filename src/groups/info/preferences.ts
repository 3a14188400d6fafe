/** The user's own say about a group's conversation: stored here first, then told to the server. */
import { useEffect, useState } from 'react';
import { ownUserId } from '../../auth/ownUser';
import { syncEmitter } from '../../core/events';
import { logAndThrow, logWarn } from '../../core/log';
import { useTCPConnection } from '../../im/connection/coordinator';
import { showConversation } from '../../im/groups/groupCommands';
import { useGroupStore } from '../../im/groups/groupStore';
import { setGroupTag } from '../../im/groups/groupTags';
import { type SessionRow, sessionDAO } from '../../storage';

export type Preferences = ReturnType<typeof usePreferences>;

export function usePreferences(groupId: string) {
  const { syncSessionPreference } = useTCPConnection();
  const settings = useGroupStore(({ groupSettings }) => groupSettings[groupId]);
  const [session, setSession] = useState<SessionRow | null>(null);
  useEffect(() => {
    const read = () =>
      void sessionDAO
        .getSessionByGroupId(ownUserId(), groupId)
        .then(setSession, error => logWarn('[groups] Failed to read the conversation:', error));
    read();
    return syncEmitter.on('sessionsChanged', read);
  }, [groupId]);

  async function setSwitch(name: 'top' | 'mute', isOn: boolean): Promise<void> {
    const { id } = await showConversation(groupId);
    const value = isOn ? 1 : 0;
    await (name === 'top' ? sessionDAO.updateTop(id, value) : sessionDAO.updateMute(id, value));
    if (name === 'top') useGroupStore.getState().setGroupSetting(groupId, 'pinned', isOn);
    syncSessionPreference({ groupId, [name]: value });
    syncEmitter.emit('sessionsChanged');
  }

  return {
    tag: settings?.unsentTag ?? session?.remark ?? '',
    // The row knows what other devices have set; this device's memory serves while it is put away.
    isPinned: session ? session.is_top === 1 : settings?.pinned === true,
    isMuted: session?.mute === 1,

    setPinned: (isOn: boolean) =>
      setSwitch('top', isOn).catch(logAndThrow('Toggle group pin error:')),
    setMuted: (isOn: boolean) =>
      setSwitch('mute', isOn).catch(logAndThrow('Toggle group mute error:')),
    setTag: (tag: string) =>
      showConversation(groupId)
        .then(() => setGroupTag(groupId, tag))
        .catch(logAndThrow('Update session remark error:')),
  };
}
