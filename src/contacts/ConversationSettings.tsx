import { logWarn } from '../core/log';
import { useConversation } from '../im/messages/useConversation';
import { RowSection, SwitchRow } from '../ui';

/** Pinning and muting the conversation with a friend, once there is one. */
export function ConversationSettings({ friendId }: { friendId: string }) {
  const { session, setPreference } = useConversation({ id: friendId, isGroup: false });
  // Until that is known the rows keep their place: what stands below would move under a finger.
  if (session === null) return null;
  const save = (name: 'top' | 'mute', isOn: boolean) =>
    setPreference(name, isOn).catch(error =>
      logWarn(`Toggle ${name === 'top' ? 'pin' : 'mute'} error:`, error),
    );
  return (
    <RowSection>
      <SwitchRow
        label="置顶聊天"
        value={session?.is_top === 1}
        onValueChange={isOn => save('top', isOn)}
      />
      <SwitchRow
        label="消息免打扰"
        value={session?.mute === 1}
        onValueChange={isOn => save('mute', isOn)}
      />
    </RowSection>
  );
}
