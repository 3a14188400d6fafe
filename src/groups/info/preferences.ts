import { logAndThrow } from '../../core/log';
import { showConversation } from '../../im/groups/groupCommands';
import { useGroupStore } from '../../im/groups/groupStore';
import { setGroupTag } from '../../im/groups/groupTags';
import { useConversation } from '../../im/messages/useConversation';

export type Preferences = ReturnType<typeof usePreferences>;

/** The user's own say about a group's conversation, which is made when there is none. */
export function usePreferences(groupId: string) {
  const { session, setPreference } = useConversation({ id: groupId, isGroup: true });
  const settings = useGroupStore(({ groupSettings }) => groupSettings[groupId]);

  async function setPinned(isOn: boolean): Promise<void> {
    await showConversation(groupId);
    await setPreference('top', isOn);
    useGroupStore.getState().setGroupSetting(groupId, 'pinned', isOn);
  }
  async function setMuted(isOn: boolean): Promise<void> {
    await showConversation(groupId);
    await setPreference('mute', isOn);
  }
  async function setTag(tag: string): Promise<void> {
    await showConversation(groupId);
    await setGroupTag(groupId, tag);
  }

  return {
    tag: settings?.unsentTag ?? session?.remark ?? '',
    // The row knows what other devices have set; this device's memory serves while it is put away.
    isPinned: session ? session.is_top === 1 : settings?.pinned === true,
    isMuted: session?.mute === 1,

    setPinned: (isOn: boolean) => setPinned(isOn).catch(logAndThrow('Toggle group pin error:')),
    setMuted: (isOn: boolean) => setMuted(isOn).catch(logAndThrow('Toggle group mute error:')),
    setTag: (tag: string) => setTag(tag).catch(logAndThrow('Update session remark error:')),
  };
}
