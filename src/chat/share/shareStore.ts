/** The share that is being worked on: the oldest that waits. Every change is saved before it shows. */

import { create } from 'zustand';
import { oneAtATime } from '../../core/async/oneAtATime';
import { uuid } from '../../platform/system/crypto';
import type { IncomingShareItem } from './shareItems';
import {
  type IncomingShareTarget,
  type IncomingShareTask,
  SHARE_TASK_TTL_MS,
  withNote,
  withTarget,
} from './shareTask';
import { storedShares } from './storedShares';

interface ShareState {
  activeTask: IncomingShareTask | null;
  /** Its messages are on their way. */
  isSending: boolean;
  isLoading: boolean;
  /** Why the last load failed. */
  error: string | null;
}

/** What changes the active task rejects when the change can't be saved. */
interface ShareStore extends ShareState {
  /** Stores a share that has just arrived. It waits for its turn. */
  addTask(task: IncomingShareTask): Promise<void>;
  /** Also deletes what is too old. Never rejects. */
  loadPendingTask(now?: number): Promise<void>;
  setTarget(target: IncomingShareTarget): Promise<void>;
  setNote(note: string): Promise<void>;
  setNoteSent(noteSent: boolean): Promise<void>;
  /** A field given as undefined is removed. */
  updateItem(itemId: string, patch: Partial<IncomingShareItem>): Promise<void>;
  setTaskStatus(status: IncomingShareTask['status']): Promise<void>;
  setSending(isSending: boolean): void;
  /** Its files stay until it is too old: the messages may still show them. */
  completeTask(): Promise<void>;
  abandonTask(): Promise<void>;
  /** Those with a target name conversations of the account that signs out. */
  discardTargetedTasks(): Promise<void>;
  reset(): void;
}

const INITIAL: ShareState = { activeTask: null, isSending: false, isLoading: false, error: null };

/** Or a load in the middle of a send would bring back an older copy of the task. */
const inTurn = oneAtATime();

export const useIncomingShareStore = create<ShareStore>()((set, get) => {
  /** The work gives the task that is active afterwards. */
  const withActive = (work: (task: IncomingShareTask) => Promise<IncomingShareTask | null>) =>
    inTurn(async () => {
      const task = get().activeTask;
      if (!task) return;
      const activeTask = await work(task);
      // Unless the user has signed out meanwhile.
      if (get().activeTask === task) set({ activeTask, error: null });
    });
  const change = (changed: (task: IncomingShareTask) => IncomingShareTask) =>
    withActive(async task => {
      const next = changed(task);
      await storedShares.saveTask(next);
      return next;
    });

  return {
    ...INITIAL,
    addTask: task => inTurn(() => storedShares.saveTask(task)),
    loadPendingTask: (now = Date.now()) =>
      inTurn(async () => {
        set({ isLoading: true, error: null });
        try {
          set({ activeTask: await oldestWaiting(now) });
        } catch (error) {
          set({ error: error instanceof Error ? error.message : '读取分享任务失败' });
        }
        set({ isLoading: false });
      }),
    setTarget: target => change(task => withTarget(task, target)),
    setNote: note => change(task => withNote(task, note, uuid())),
    setNoteSent: noteSent => change(task => ({ ...task, noteSent })),
    updateItem: (itemId, patch) =>
      change(task => ({
        ...task,
        items: task.items.map(item => (item.id === itemId ? { ...item, ...patch } : item)),
      })),
    setTaskStatus: status => change(task => ({ ...task, status })),
    setSending: isSending => set({ isSending }),
    completeTask: () =>
      withActive(task => storedShares.saveTask({ ...task, status: 'completed' }).then(() => null)),
    abandonTask: () => withActive(task => storedShares.deleteTask(task.id).then(() => null)),
    discardTargetedTasks() {
      set(INITIAL);
      return inTurn(async () => {
        // A load may have been ahead in the queue.
        set(INITIAL);
        for (const { id, target, status } of await storedShares.getPendingTasks()) {
          if (target && status !== 'completed') await storedShares.deleteTask(id);
        }
      });
    },
    reset: () => set(INITIAL),
  };
});

async function oldestWaiting(now: number): Promise<IncomingShareTask | null> {
  const waiting: IncomingShareTask[] = [];
  for (const task of await storedShares.getPendingTasks()) {
    if (now - task.createdAt >= SHARE_TASK_TTL_MS) await storedShares.deleteTask(task.id);
    else if (task.status !== 'completed') waiting.push(task);
  }
  return waiting.sort((a, b) => a.createdAt - b.createdAt)[0] ?? null;
}
