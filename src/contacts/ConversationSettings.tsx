import { logWarn } from '../core/log';
import { useConversation } from '../im/messages/useConversation';
import { RowSection, SwitchRow, useSwitch } from '../ui';

/** Pinning and muting the conversation with a friend, once there is one. */
export function ConversationSettings({ friendId }: { friendId: string }) {
  const { session, setPreference } = useConversation({ id: friendId, isGroup: false });
  const save = (name: 'top' | 'mute') => (isOn: boolean) =>
    setPreference(name, isOn).then(
      () => true,
      error => {
        logWarn(`Toggle ${name === 'top' ? 'pin' : 'mute'} error:`, error);
        return false;
      },
    );
  const pinning = useSwitch(session?.is_top === 1, save('top'));
  const muting = useSwitch(session?.mute === 1, save('mute'));
  // Until that is known the rows keep their place: what stands below would move under a finger.
  if (session === null) return null;
  return (
    <RowSection>
      <SwitchRow label="置顶聊天" {...pinning} />
      <SwitchRow label="消息免打扰" {...muting} />
    </RowSection>
  );
}
