/** Sends the share that the user has confirmed. It goes on when the room is left. */
import { ownUserId } from '../../auth/ownUser';
import { explain, RefusedError } from '../../core/errors';
import { logError } from '../../core/log';
import type { MessageExtra } from '../../core/messages/kinds';
import type { OutgoingMessage } from '../../im/messages/outgoingMessage';
import type { Peer } from '../../im/messages/peer';
import { sendMessage } from '../../im/messages/sendMessage';
import { isNsfwRejected, NSFW_REJECTED_MESSAGE } from '../../media/moderation/detect';
import { sendMediaMessage, Withdrawn } from '../../media/upload/sendMedia';
import { describeUploadError } from '../../media/upload/upload';
import { pictures } from '../../platform/media/pictures';
import { files } from '../../platform/storage/files';
import { uuid } from '../../platform/system/crypto';
import { videoFiles } from '../../platform/video/videoFiles';
import { MessageLocalStatus, messageDAO } from '../../storage';
import { confirm } from '../../ui';
import {
  createExternalShareExtra,
  runShareSendSequence,
  type ShareSendHandlers,
} from './sendSequence';
import { type IncomingShareItem, isWords } from './shareItems';
import { useIncomingShareStore } from './shareStore';
import type { IncomingShareTask } from './shareTask';

/** Does nothing unless this task waits to be sent into this conversation. Never rejects. */
export async function sendShare(taskId: string, peer: Peer): Promise<void> {
  const store = useIncomingShareStore.getState();
  const { activeTask: task } = store;
  if (task?.id !== taskId || task.target?.id !== peer.id) return;
  if (task.status !== 'confirmed' || store.isSending) return;

  store.setSending(true);
  const userId = ownUserId();
  const current = () => {
    const { activeTask } = useIncomingShareStore.getState();
    return ownUserId() === userId && activeTask?.id === taskId ? activeTask : null;
  };
  for (let left = current(); left; left = current()) {
    await attempt(
      left,
      handlersFor(left, peer, () => current() !== null),
    );
    const unsent = current();
    if (!unsent || (await askToRetry(unsent))) continue;
    // In a browser that is its end: what failed stands in the chat, with its own way to try again.
    if (!unsent.source) await store.completeTask().catch(logFailure);
    break;
  }
  await store.loadPendingTask();
  store.setSending(false);
}

async function attempt(task: IncomingShareTask, handlers: ShareSendHandlers): Promise<void> {
  const store = useIncomingShareStore.getState();
  try {
    // In a browser it stays confirmed, and goes on by itself after a reload.
    if (task.source) await store.setTaskStatus('sending');
    const { allItemsSent, noteSent } = await runShareSendSequence(task, handlers);
    if (!allItemsSent || !noteSent || useIncomingShareStore.getState().activeTask?.id !== task.id)
      return;
    await store.completeTask();
  } catch (error) {
    logFailure(error);
  }
}

const logFailure = (error: unknown) => logError('[ChatRoomScreen] incoming share failed:', error);

function handlersFor(
  task: IncomingShareTask,
  peer: Peer,
  isCurrent: () => boolean,
): ShareSendHandlers {
  const store = useIncomingShareStore.getState();
  /** After a sign-out the rest must neither go out as somebody else nor be noted in another task. */
  const whileCurrent =
    <Args extends unknown[]>(step: (...args: Args) => Promise<void>) =>
    (...args: Args) =>
      isCurrent() ? step(...args) : Promise.reject(new Error('the share has been discarded'));
  return {
    createFingerprint: item => `${item.id}-${uuid()}`,
    sendItem: whileCurrent((item, fingerprint) =>
      sendItem(task, item, peer, fingerprint).catch(error => {
        throw new Error(explain(error, '发送失败'));
      }),
    ),
    sendNote: whileCurrent(note =>
      sendOnce(peer, {
        type: 'text',
        content: note,
        extra: createExternalShareExtra(task, 'text', undefined, 'note'),
        fingerprint: task.noteFingerprint ?? uuid(),
      }),
    ),
    updateItem: whileCurrent(store.updateItem),
    markNoteSent: whileCurrent(() => store.setNoteSent(true)),
  };
}

async function sendItem(
  task: IncomingShareTask,
  item: IncomingShareItem,
  peer: Peer,
  fingerprint: string,
): Promise<void> {
  const { mediaKind: kind, mimeType, localUri } = item;
  const extra = createExternalShareExtra(task, kind, item.sourceType ?? mimeType, 'shared_content');
  if (isWords(kind))
    return sendOnce(peer, { type: 'text', content: item.content ?? '', extra, fingerprint });
  if (!(await files.exists(localUri))) throw new RefusedError('文件已不存在');
  const sent = await sendMediaMessage(peer, {
    localFile: localUri,
    kind,
    extra: {
      fileName: item.displayName,
      fileSize: item.size,
      mimeType,
      ...(await measure(item)),
      ...extra,
    },
    fingerprint,
    isQuiet: true,
  }).catch(error => {
    // Whoever has deleted it doesn't want it sent.
    if (error instanceof Withdrawn) return null;
    throw new RefusedError(
      isNsfwRejected(error) ? NSFW_REJECTED_MESSAGE : describeUploadError(error),
    );
  });
  await sent?.accepted;
}

/** What gives a bubble its shape and a video its length. It can do without. */
async function measure({ mediaKind, localUri }: IncomingShareItem): Promise<MessageExtra> {
  try {
    if (mediaKind === 'image') return { ...(await pictures.sizeOf(localUri)) };
    return mediaKind === 'video'
      ? { duration: Math.round(await videoFiles.durationOf(localUri)) }
      : {};
  } catch {
    return {};
  }
}

/** The outbox, or a tap on its mark, may have delivered it since the last attempt. */
async function sendOnce(peer: Peer, message: OutgoingMessage & { fingerprint: string }) {
  const row = await messageDAO.getMessageByFingerprint(message.fingerprint);
  if (row?.local_status !== MessageLocalStatus.COMPLETED) await sendMessage(peer, message).accepted;
}

function askToRetry({ items, note, noteSent }: IncomingShareTask): Promise<boolean> {
  const lines = items
    .filter(({ status }) => status !== 'sent')
    .map(({ displayName, errorMessage = '发送失败' }) => `${displayName}：${errorMessage}`);
  if (note?.trim() && !noteSent) lines.push('留言：发送失败');
  return confirm('分享未完成', lines.join('\n'), { cancelText: '稍后', confirmText: '重试' });
}
