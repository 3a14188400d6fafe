import { VoiceMessage } from '../../../media/voice/VoiceMessage';
import type { MessageView } from '../messageView';
import { fileOf } from './fileOf';

export const voiceView: MessageView = {
  frame: 'bubble',
  Content: ({ message, message: { id, extra = {}, isMe }, openMenu }) => (
    <VoiceMessage
      // What plays must not go on in the bubble of another message.
      key={id}
      id={id}
      uri={fileOf(message).url}
      duration={1000 * (extra.duration ?? 0)}
      isMe={isMe}
      voiceText={extra.voiceText}
      voiceTextLoading={extra.voiceTextLoading}
      voiceTextError={extra.voiceTextError}
      onLongPress={openMenu}
    />
  ),
};
