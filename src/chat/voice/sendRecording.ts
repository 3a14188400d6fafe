/** What becomes of a recording: a voice message, or the text that is heard in it. */
import { rememberUser } from '../../auth/authStore';
import { logError, logWarn } from '../../core/log';
import { playSound } from '../../im/messages/notificationSounds';
import { Line } from '../../media/upload/line';
import { extensionOf } from '../../media/upload/mimeTypes';
import { voiceApi } from '../../media/voice/voiceApi';
import { showAlert } from '../../platform/dialogs/alert';
import { files } from '../../platform/storage/files';
import { confirm, showToast, withNotice } from '../../ui';
import type { Room } from '../roomContext';
import type { RecordedVoice } from './recorder';

/** By conversation: a short recording is uploaded sooner than the long one before it. */
const lines = new Map<string, Line>();

export async function sendRecording({ path, duration, action }: RecordedVoice, room: Room) {
  if (action === 'text') return sendAsText(path, room);
  const line = lines.get(room.peer.id) ?? new Line();
  lines.set(room.peer.id, line);
  const extra = { duration: Math.ceil(duration / 1000) };
  await room.sendMedia({ localFile: path, kind: 'voice', extra, line }).then(
    () => playSound('space'),
    error => logWarn('[ChatRoomScreen] Send voice error:', error),
  );
}

async function sendAsText(path: string, room: Room): Promise<void> {
  const text = await recognise(path, room.peer.id);
  files.remove(path).catch(() => {});
  if (text === undefined) return;
  const content = text.trim();
  if (!content) return showAlert('转换失败', '没有识别到有效文字，请重新录制。');
  // If this fails, the text stands in the chat with the mark that sends it again.
  room.send({ type: 'text', content }).then(
    () => showToast('已转换并发送'),
    error => logWarn('[ChatRoomScreen] Send recognised text error:', error),
  );
}

/** What was said is kept until the person gives up, to which this resolves with nothing. */
async function recognise(path: string, peerId: string): Promise<string | undefined> {
  const isSameUser = rememberUser();
  try {
    const hearing = voiceApi.stt(peerId, path, `recording${extensionOf(path)}`);
    return (await withNotice(hearing, '正在转换文字...', 0)).text;
  } catch (error) {
    logError('[ChatRoomScreen] Voice STT error:', error);
    const question = ['转换失败', '语音转文字失败，请稍后重试。'] as const;
    const goesOn = isSameUser() && (await confirm(...question, { confirmText: '重试' }));
    return goesOn && isSameUser() ? recognise(path, peerId) : undefined;
  }
}
