/** What the buttons of a suggestion say and do. No action runs but through one of them. */
import {
  navigateToCloudEditor,
  navigateToScheduleEdit,
  rememberRoute,
} from '../../core/navigation/navigation';
import { type AssistantAction, canRun, hasWaitingDraft } from '../actions/action';
import {
  type AssistantToast,
  closeDetail,
  dismissToast,
  execute,
  executeAll,
  markDraftOpened,
  openActionDetail,
  useAIAssistantStore,
} from '../store';

const LABELS = {
  pending: '执行',
  executing: '执行中',
  failed: '重试',
  processed: '已完成',
  cancelled: '已取消',
};

export function toastLabel(action?: AssistantAction): string {
  if (!action) return '关闭';
  return hasWaitingDraft(action) ? '打开日程' : LABELS[action.status];
}

/** Milliseconds until the toast goes by itself; one that waits for the person stays. */
export function toastLifetime(action?: AssistantAction): number | undefined {
  if (!action) return 4000;
  if (action.status === 'cancelled') return 800;
  return action.status === 'processed' && !hasWaitingDraft(action) ? 3000 : undefined;
}

export async function pressToastButton(toast: AssistantToast, action?: AssistantAction) {
  if (action && canRun(action)) openDraft(await confirm(action));
  else if (action && hasWaitingDraft(action)) openDraft(action);
  else dismissToast(toast.id);
}

/** The editor takes one draft; the others wait on their toasts. So do all once the person has gone on. */
export async function pressExecuteAll(): Promise<void> {
  const isStillHere = rememberRoute();
  const ended = await executeAll();
  if (isStillHere()) openDraft(ended.find(hasWaitingDraft));
}

export function detailLabel(action?: AssistantAction): string {
  if (!action || action.status === 'cancelled') return '关闭';
  if (action.status !== 'processed') return LABELS[action.status];
  if (action.result?.cloudNodeId) return '打开文档';
  return action.result?.scheduleDraft ? '打开日程' : '确定';
}

export async function pressDetailButton(action?: AssistantAction): Promise<void> {
  if (!action || !canRun(action)) return openResult(action);
  const ended = await confirm(action);
  const { detail } = useAIAssistantStore.getState();
  // By now the person may have closed the dialog, or read another suggestion in it.
  if (ended?.status !== 'processed' || detail?.operationId !== ended.operationId) return;
  // A new document is offered, not opened: the person may want to stay in theirs.
  if (ended.result?.cloudNodeId) openActionDetail(ended);
  else openResult(ended);
}

const confirm = ({ operationId }: AssistantAction) => execute(operationId, { confirmedEach: true });

function openResult(action?: AssistantAction): void {
  closeDetail();
  const {
    cloudNodeId,
    cloudNodeSpaceId: spaceId,
    cloudNodeParentId: parentId,
  } = action?.result ?? {};
  if (cloudNodeId) navigateToCloudEditor(cloudNodeId, { spaceId, parentId });
  else openDraft(action);
}

function openDraft(action?: AssistantAction): void {
  if (!action?.result?.scheduleDraft) return;
  const { sourceConversationId, sourceConversationIsGroup, sourceMessageIds, ...draft } =
    action.result.scheduleDraft;
  markDraftOpened(action.operationId);
  navigateToScheduleEdit({
    eventType: draft.eventType,
    sourceConversationId,
    sourceConversationIsGroup,
    sourceMessageIds,
    initialParticipants: draft.attendeeUserIds,
    draft,
  });
}
