import type { Routes } from '../core/navigation/routes';
import { asOneOf, asText } from '../core/read';
import { readTaskDraft, TASK_VIEWS, type TaskDraft, type TaskView } from './task';

interface Params {
  TaskList: { initialView?: TaskView };
  TaskDetail: { taskId: string };
  /** Without an id, a new task. */
  TaskEdit: { taskId?: string; draft?: TaskDraft };
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const tasksRoutes: Routes<keyof Params> = {
  TaskList: {
    read: ({ initialView }) => ({ initialView: asOneOf(initialView, TASK_VIEWS) }),
    load: async () => (await import('./TaskListScreen')).TaskListScreen,
  },
  TaskDetail: {
    title: '任务详情',
    read: ({ taskId }) => ofTask(taskId),
    load: async () => (await import('./TaskDetailScreen')).TaskDetailScreen,
  },
  TaskEdit: {
    title: '任务',
    read: ({ taskId, draft }) =>
      taskId === undefined ? { draft: readTaskDraft(draft) } : ofTask(taskId),
    load: async () => (await import('./editor/TaskEditScreen')).TaskEditScreen,
  },
};

function ofTask(id: unknown) {
  const taskId = asText(id) ?? '';
  return /^\d+$/.test(taskId) ? { taskId } : null;
}
