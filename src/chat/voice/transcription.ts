/** The text of a voice message, for this phone only. */
import { logError } from '../../core/log';
import { isHttpUrl } from '../../core/webAddress';
import { voiceApi } from '../../media/voice/voiceApi';
import type { DisplayMessage } from '../displayMessage';
import type { Room } from '../roomContext';

/** The server fetches the recording itself, so that has to be uploaded. */
export const canTranscribe = ({ type, content, extra }: DisplayMessage) =>
  type === 'voice' && isHttpUrl(content) && !extra?.voiceText && !extra?.voiceTextLoading;

export async function transcribe(
  { id, content }: Pick<DisplayMessage, 'id' | 'content'>,
  room: Pick<Room, 'update'>,
): Promise<void> {
  // Nothing that is stored: the next read of the message would take the mark away.
  room.update(id, { extra: { voiceTextLoading: true } });
  const voiceText = await voiceApi.sttUrl(id, content).catch(error => {
    logError('[ChatRoomScreen] voiceToText failed:', error);
    return '';
  });
  const outcome = voiceText ? { voiceText, voiceTextError: false } : { voiceTextError: true };
  room.update(id, { extra: { ...outcome, voiceTextLoading: false } });
}
