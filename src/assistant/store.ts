/**
 * The running analysis, the suggestions of the last one, and what has become of them. Nothing here
 * rejects: a failure is state, which the overlay shows.
 */
import { create } from 'zustand';
import { useAuthStore } from '../auth/authStore';
import { registerSignOutStep } from '../auth/signOut';
import { messageOf } from '../core/errors';
import { type AssistantAction, canRun, headingOf, runsInBulk } from './actions/action';
import { type AssistantDetail, actionDetail } from './actions/detail';
import { copy } from './actions/effects';
import { type ExecuteOptions, executeAssistantAction } from './actions/execute';
import { type AssistantActionKind, actionKindForOperation } from './actions/kinds';
import { type AssistantProgress, kestoAssistantClient } from './agent/client';
import type { AssistantAnalyzeResult } from './agent/result';
import { type AssistantRoute, subjectKey } from './assistantRoute';
import { buildAssistantAnalyzeInput } from './context/buildInput';
import type { AssistantExecutionContext, AssistantTrigger } from './context/input';

export type AssistantStatus = 'idle' | 'active' | 'success' | 'failure';

export interface AssistantToast {
  id: number;
  kind: AssistantActionKind;
  /** Missing for a plain message. */
  operationId?: string;
  title: string;
  description: string;
}

interface AssistantState {
  status: AssistantStatus;
  analyzing: boolean;
  executingAll: boolean;
  progress: readonly AssistantProgress[];
  actions: readonly AssistantAction[];
  /** Of the analysis that made `actions`, never of a later one: they are set together. */
  context: AssistantExecutionContext | null;
  toasts: readonly AssistantToast[];
  detail: AssistantDetail | null;
}

const NO_SUGGESTIONS = { actions: [], context: null, toasts: [], detail: null };
const INITIAL: AssistantState = {
  status: 'idle',
  analyzing: false,
  executingAll: false,
  progress: [],
  ...NO_SUGGESTIONS,
};

const UNAVAILABLE = 'AI 助手暂时不可用';
const STEPS_SHOWN = 3;

export const useAIAssistantStore = create<AssistantState>()(() => INITIAL);
const { getState, setState } = useAIAssistantStore;

let lastToastId = 0;
/** One person's stay in one workspace. What was begun in it ends with it. */
let stay = new AbortController();

function startOver(): void {
  stay.abort();
  stay = new AbortController();
  setState(INITIAL);
}

registerSignOutStep('AI 助手', startOver);
// What was read in one company would be written into the documents of the next.
useAuthStore.subscribe(
  (now, before) => now.workspace.tenantId !== before.workspace.tenantId && startOver(),
);

/** One at a time. */
export async function analyze(route: AssistantRoute, trigger: AssistantTrigger): Promise<void> {
  if (getState().analyzing) return;
  const { signal } = stay;
  const change = (state: Partial<AssistantState>) => signal.aborted || setState(state);
  change({ status: 'active', analyzing: true, progress: [] });
  try {
    const input = await buildAssistantAnalyzeInput(route, trigger);
    if (signal.aborted) return;
    const { context } = getState();
    if (!context || subjectKey(context) !== subjectKey(input)) change(NO_SUGGESTIONS);
    const previousActions = getState().actions.map(({ operationCode, status }) => ({
      operationCode,
      status,
    }));
    const result = await kestoAssistantClient.analyze(
      { ...input, previousActions },
      {
        signal,
        onProgress: step =>
          change({ progress: [...getState().progress, step].slice(-STEPS_SHOWN) }),
      },
    );
    const { actions } = result;
    const status = actions.length > 0 ? 'success' : 'idle';
    change({
      analyzing: false,
      status,
      actions,
      context: input,
      toasts: toastsOf(result, trigger),
    });
  } catch (error) {
    const reason = messageOf(error, '读取当前页面上下文失败');
    // What can still be run stays in sight: "全部执行" would run it.
    const kept = getState().toasts.filter(({ operationId }) => operationId);
    change({
      analyzing: false,
      status: 'failure',
      toasts: [messageToast(UNAVAILABLE, reason), ...kept],
    });
  }
}

/** Gives the action as it has ended; nothing when it was not run, or has been replaced meanwhile. */
export async function execute(
  operationId: string,
  options?: ExecuteOptions,
): Promise<AssistantAction | undefined> {
  const { signal } = stay;
  const { context } = getState();
  const action = findAction(operationId);
  if (!context || !action || !canRun(action)) return undefined;
  changeAction(operationId, { status: 'executing', errorMessage: undefined });
  try {
    const result = await executeAssistantAction(action, context, options);
    changeAction(operationId, { status: 'processed', result });
  } catch (error) {
    const errorMessage = messageOf(error, UNAVAILABLE);
    changeAction(operationId, { status: 'failed', errorMessage });
    // A later analysis has taken its toast away, and silence would pass for success.
    if (!findAction(operationId) && !signal.aborted)
      setState({
        toasts: [messageToast(`${action.name}失败`, errorMessage), ...getState().toasts],
      });
  }
  const ended = findAction(operationId);
  if (ended && !getState().executingAll) showOutcome([ended]);
  return ended;
}

/** All at once. Gives them as they have ended. */
export async function executeAll(): Promise<AssistantAction[]> {
  const { signal } = stay;
  const due = getState().actions.filter(action => runsInBulk(action) && canRun(action));
  if (getState().executingAll || due.length === 0) return [];
  setState({ executingAll: true });
  const ended = await Promise.all(due.map(({ operationId }) => execute(operationId)));
  if (signal.aborted) return [];
  const actions = ended.filter(action => action !== undefined);
  await copyTogether(actions);
  if (signal.aborted) return [];
  setState({ executingAll: false });
  showOutcome(actions);
  return actions;
}

/** Each text that was copied has taken the place of the one before. */
async function copyTogether(actions: readonly AssistantAction[]): Promise<void> {
  const texts = actions.flatMap(({ result }) => (result?.isOnClipboard && result.detail) || []);
  if (texts.length < 2) return;
  await copy(texts.join('\n\n')).catch(error => {
    const toast = messageToast(messageOf(error, UNAVAILABLE), '剪贴板里只有其中一段文字');
    setState(({ toasts }) => ({ toasts: [toast, ...toasts] }));
  });
}

/** What is running goes on. */
export const cancelAll = () =>
  setState(({ actions }) => ({
    status: 'idle',
    actions: actions.map(action => (canRun(action) ? { ...action, status: 'cancelled' } : action)),
  }));

export const dismissToast = (toastId: number) =>
  setState(({ toasts }) => ({ toasts: toasts.filter(({ id }) => id !== toastId) }));

export function openToastDetail({ kind, operationId, title, description }: AssistantToast): void {
  const action = findAction(operationId);
  if (action) openActionDetail(action);
  else setState({ detail: { kind, title, body: description, fields: [] } });
}

export const openActionDetail = (action: AssistantAction) =>
  setState({ detail: actionDetail(action) });

export const closeDetail = () => setState({ detail: null });

export const setStatus = (status: AssistantStatus) => setState({ status });

export const markDraftOpened = (operationId: string) =>
  changeAction(operationId, { wasDraftOpened: true });

const findAction = (id: string | undefined) =>
  getState().actions.find(({ operationId }) => operationId === id);

const changeAction = (id: string, change: Partial<AssistantAction>) =>
  setState(({ actions }) => ({
    actions: actions.map(action => (action.operationId === id ? { ...action, ...change } : action)),
  }));

function showOutcome(actions: readonly AssistantAction[]): void {
  // The orb goes on showing an analysis that has begun meanwhile.
  if (getState().analyzing) return;
  setStatus(actions.some(({ status }) => status === 'failed') ? 'failure' : 'success');
}

function toastsOf(
  { actions, answer, progressSummary }: AssistantAnalyzeResult,
  { triggerMode }: AssistantTrigger,
): AssistantToast[] {
  if (actions.length === 0) return [messageToast('AI Assistant', answer ?? progressSummary)];
  const toasts = actions.map(action => ({
    id: ++lastToastId,
    kind: actionKindForOperation(action.operationCode),
    operationId: action.operationId,
    title: headingOf(action),
    description: action.description,
  }));
  const wasAsked = triggerMode === 'single_click_input';
  return wasAsked && answer ? [...toasts, messageToast('AI Assistant', answer)] : toasts;
}

const messageToast = (title: string, description: string): AssistantToast => ({
  id: ++lastToastId,
  kind: 'summarize',
  title,
  description,
});
