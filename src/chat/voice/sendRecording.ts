/** What becomes of a recording: a voice message, or the text that is heard in it. */
import { logError, logWarn } from '../../core/log';
import { playSound } from '../../im/messages/notificationSounds';
import { extensionOf } from '../../media/upload/mimeTypes';
import { voiceApi } from '../../media/voice/voiceApi';
import { showAlert } from '../../platform/dialogs/alert';
import { files } from '../../platform/storage/files';
import { showToast } from '../../ui';
import type { Room } from '../roomContext';
import type { RecordedVoice } from './recorder';

export async function sendRecording({ path, duration, action }: RecordedVoice, room: Room) {
  if (action === 'text') return sendAsText(path, room);
  const extra = { duration: Math.ceil(duration / 1000) };
  await room.sendMedia({ localFile: path, kind: 'voice', extra }).then(
    () => playSound('space'),
    error => logWarn('[ChatRoomScreen] Send voice error:', error),
  );
}

async function sendAsText(path: string, room: Room): Promise<void> {
  showToast('正在转换文字...');
  try {
    const { text } = await voiceApi.stt(room.peer.id, path, `recording${extensionOf(path)}`);
    const content = text.trim();
    if (!content) return showAlert('转换失败', '没有识别到有效文字，请重新录制。');
    // If this fails, the text stands in the chat with the mark that sends it again.
    room.send({ type: 'text', content }).then(
      () => showToast('已转换并发送'),
      error => logWarn('[ChatRoomScreen] Send recognised text error:', error),
    );
  } catch (error) {
    logError('[ChatRoomScreen] Voice STT error:', error);
    showAlert('转换失败', '语音转文字失败，请稍后重试。');
  } finally {
    files.remove(path).catch(() => {});
  }
}
