/** What can be done with one message, and with several that are selected. */

import { useAuthStore } from '../../auth/authStore';
import { explain } from '../../core/errors';
import { logError } from '../../core/log';
import { openRoute } from '../../core/navigation/navigation';
import { useGroupStore } from '../../im/groups/groupStore';
import { useMessageStore } from '../../im/messages/messageStore';
import { isBotUser, isWebhookRobot } from '../../im/people/bots';
import { showAlert } from '../../platform/dialogs/alert';
import { confirm, showToast, withNotice } from '../../ui';
import type { IconName } from '../../ui/icons/Icon';
import { copyWithToast } from '../../ui/overlays/copyWithToast';
import type { DisplayMessage } from '../displayMessage';
import { canBeSticker, isSticker, keepAsSticker } from '../emoji/stickerAction';
import { canForward, forwardEach, forwardMerged, forwardOne } from '../forward/openForward';
import { askForReminder } from '../reminders/remind';
import type { Room } from '../roomContext';
import { canTranscribe, transcribe } from '../voice/transcription';
import { isFavorite, keepAsFavorite } from './features/favorites';
import { createTask, openSchedule, scheduleSelected } from './features/plans';
import { withQuote } from './input/draft';
import { changeDraft } from './input/drafts';
import { canRecall, copiedText, quotedName } from './messageRules';

export interface MessageAction {
  label: string;
  icon: IconName;
  /** Always, when left out. */
  isOffered?(message: DisplayMessage, room: Room): boolean;
  /** It has been done to this message already: it can't be chosen and says so. */
  done?: { label: string; applies(message: DisplayMessage): boolean };
  /** The menu has closed by then. */
  run(message: DisplayMessage, room: Room): unknown;
}

/** In the order of the menu. */
export const MESSAGE_ACTIONS: readonly MessageAction[] = [
  { label: '复制', icon: 'content-copy', run: copy },
  {
    label: '撤回',
    icon: 'undo',
    isOffered: message => canRecall(message, Date.now()),
    run: recall,
  },
  { label: '删除', icon: 'delete', run: askToDelete },
  { label: '转发', icon: 'share-variant', isOffered: canForward, run: forwardOne },
  { label: '引用', icon: 'reply', run: quote },
  {
    label: '多选',
    icon: 'checkbox-multiple-marked',
    run: ({ id }) => useMessageStore.getState().enterMultiSelect(id),
  },
  {
    label: '收藏',
    icon: 'star',
    done: { label: '已收藏', applies: isFavorite },
    run: keepAsFavorite,
  },
  { label: '转文字', icon: 'message-text', isOffered: canTranscribe, run: transcribe },
  {
    label: '贴图',
    icon: 'sticker',
    isOffered: canBeSticker,
    done: { label: '已添加', applies: isSticker },
    run: keepAsSticker,
  },
  { label: '提醒', icon: 'bell', run: askForReminder },
  { label: '任务', icon: 'clipboard-check', run: createTask },
  {
    label: '日程',
    icon: 'calendar-plus',
    run: (message, { peer }) => openSchedule(peer, [message], 'schedule'),
  },
  {
    label: '举报',
    icon: 'alert-octagon',
    isOffered: ({ isMe, senderId }) => !isMe && !isBotUser(senderId) && !isWebhookRobot(senderId),
    run: ({ senderId }) => openRoute('Report', { userId: senderId, type: 0, source: 1 }),
  },
];

export interface SelectionAction {
  label: string;
  icon: IconName;
  isDangerous?: boolean;
  /** At least one message, oldest first. */
  run(messages: readonly DisplayMessage[], room: Room): unknown;
}

/** In the order of the bar. */
export const SELECTION_ACTIONS: readonly SelectionAction[] = [
  { label: '逐条转发', icon: 'share-variant', run: forwardEach },
  { label: '合并转发', icon: 'text-box-multiple-outline', run: forwardMerged },
  { label: '创建日程', icon: 'calendar-plus', run: scheduleSelected },
  { label: '删除', icon: 'delete', isDangerous: true, run: askToDeleteSelected },
];

async function copy(message: DisplayMessage) {
  const text = copiedText(message);
  if (text === null) return showAlert('提示', '该类型消息暂不支持复制');
  await copyWithToast(text);
}

function recall({ id }: DisplayMessage, room: Room) {
  withNotice(room.recall(id)).catch(error =>
    showAlert('撤回消息失败', explain(error, '网络异常，请稍后重试')),
  );
}

function quote(message: DisplayMessage, { peer }: Room) {
  const { user } = useAuthStore.getState();
  const members = useGroupStore.getState().groupMembers[peer.id] ?? [];
  changeDraft(peer.id, draft => withQuote(draft, message, quotedName(message, { user, members })));
}

async function askToDelete({ id }: DisplayMessage, room: Room) {
  if (await confirm('确定删除该消息吗？', '', { danger: true }))
    await remove([id], room, 'deleteMessage');
}

async function askToDeleteSelected(messages: readonly DisplayMessage[], room: Room) {
  const question = `确定要删除选中的 ${messages.length} 条消息吗？`;
  if (!(await confirm('删除消息', question, { confirmText: '删除', danger: true }))) return;
  const ids = messages.map(({ id }) => id);
  if (await remove(ids, room, 'deleteSelected')) useMessageStore.getState().exitMultiSelect();
}

async function remove(
  messageIds: readonly string[],
  room: Room,
  logName: string,
): Promise<boolean> {
  try {
    await room.remove(messageIds);
    return true;
  } catch (error) {
    logError(`[ChatRoom] ${logName} error:`, error);
    showToast('删除失败');
    return false;
  }
}
