/** One forward: what its copies say, and who has got which. */
import { ownUserId } from '../../auth/ownUser';
import { explain, RefusedError } from '../../core/errors';
import { logWarn } from '../../core/log';
import type { MergeForwardItem } from '../../core/messages/cards';
import { isOnlyOnDevice, parseFileContent } from '../../core/messages/content';
import { mapMsgTypeToType } from '../../core/messages/kinds';
import type { OutgoingMessage } from '../../im/messages/outgoingMessage';
import { sendMessage } from '../../im/messages/sendMessage';
import { prepareForwardMessage, prepareMergeForwardMessage } from '../../media/forwarding';
import type { Person } from '../../people/person';
import { uuid } from '../../platform/system/crypto';
import { type ForwardParams, type ForwardSourceMessage, mergeDataOf } from './forwardParams';

export const FORWARD_FAILED = '消息发送失败，请重试';
const STILL_UPLOADING = '文件尚未发送完成，无法转发';

/**
 * Gives the function that sends the messages to friends. It rejects with a `RefusedError` that names
 * who did not get them all; called again, it sends only what is missing.
 */
export function createForward(
  params: ForwardParams,
): (friends: readonly Person[]) => Promise<void> {
  const userId = ownUserId();
  const copies = new Map<string, { fingerprint: string; hasArrived: boolean }>();
  let prepared: OutgoingMessage[] | undefined;

  return async friends => {
    // All of them first: half a conversation is worse than none.
    prepared ??= await prepare(params);
    const failures = new Map<Person, string>();
    for (const [place, message] of prepared.entries()) {
      for (const friend of friends.filter(friend => !failures.has(friend))) {
        const key = `${place} ${friend.userId}`;
        const copy = copies.get(key) ?? { fingerprint: uuid(), hasArrived: false };
        copies.set(key, copy);
        if (copy.hasArrived) continue;
        if (ownUserId() !== userId) throw new Error('signed out');
        try {
          const peer = { id: friend.userId, isGroup: false };
          await sendMessage(peer, { ...message, fingerprint: copy.fingerprint }).accepted;
          copy.hasArrived = true;
        } catch (error) {
          logWarn('[ForwardPicker] send failed:', error);
          failures.set(friend, `${friend.name}：${explain(error, FORWARD_FAILED)}`);
        }
      }
    }
    if (failures.size === 0) return;
    const others = friends.length - failures.size;
    const lines = [...failures.values(), others > 0 && `已转发给其余 ${others} 个会话`];
    throw new RefusedError(lines.filter(Boolean).join('\n'));
  };
}

async function prepare({ mode, messages }: ForwardParams): Promise<OutgoingMessage[]> {
  if (mode === 'merge') return [await prepareRecord(mergeDataOf(messages))];
  if (messages.some(isOnlyOnDevice)) throw new RefusedError(STILL_UPLOADING);
  const prepared: OutgoingMessage[] = [];
  for (const message of messages) prepared.push(await prepareCopy(message));
  return prepared;
}

/** The receiver would wait for ever for a recording's text, and can't open a task of the user's. */
const OWN = { voiceTextLoading: undefined, voiceTextError: undefined, assistantTask: undefined };

async function prepareCopy(message: ForwardSourceMessage): Promise<OutgoingMessage> {
  const { type, content } = message;
  const extra = message.extra && { ...message.extra, ...OWN };
  if (type === 'image') {
    // Sending wraps the address again, and readers unwrap it only twice.
    const { url, thumbnailUrl } = parseFileContent(content, extra);
    return { type, content: url, extra: thumbnailUrl ? { ...extra, thumbnailUrl } : extra };
  }
  const fresh = await prepareForwardMessage({ ...message, extra });
  if (!fresh) throw new RefusedError('文件已过期，本地没有缓存，无法转发');
  return { type, ...fresh };
}

async function prepareRecord(items: readonly MergeForwardItem[]): Promise<OutgoingMessage> {
  if (items.length === 0) throw new RefusedError('合并数据为空');
  const isUploading = ({ msgType, msgContent }: MergeForwardItem) =>
    msgContent !== null && isOnlyOnDevice({ type: mapMsgTypeToType(msgType), content: msgContent });
  if (items.some(isUploading)) throw new RefusedError(STILL_UPLOADING);
  const messages: MergeForwardItem[] = [];
  // A file that has expired for good keeps its old address.
  for (const item of items) messages.push({ ...item, ...(await prepareMergeForwardMessage(item)) });
  return { type: 'merge_forward', content: JSON.stringify({ title: '聊天记录', messages }) };
}
