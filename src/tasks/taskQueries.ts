/** Tasks in the query cache. */
import { skipToken, useInfiniteQuery, useMutation, useQuery } from '@tanstack/react-query';
import { dropFromList } from '../core/query/dropFromList';
import { followNotifications } from '../core/query/followNotifications';
import { pagedQuery } from '../core/query/pagedQuery';
import { ALWAYS_STALE, queryClient } from '../core/query/queryClient';
import { useChange } from '../core/query/useChange';
import {
  type Task,
  type TaskComment,
  type TaskId,
  TaskStatus,
  type TaskUpdate,
  type TaskView,
} from './task';
import { type SubtaskPatch, taskApi } from './taskApi';

export const taskKeys = {
  all: ['tasks'] as const,
  lists: () => [...taskKeys.all, 'list'] as const,
  list: (params: { view: TaskView }) => [...taskKeys.lists(), params] as const,
  details: () => [...taskKeys.all, 'detail'] as const,
  detail: (id: TaskId) => [...taskKeys.details(), String(id)] as const,
  /** Below the task's own key: what makes the task stale makes them so. */
  comments: (id: TaskId) => [...taskKeys.detail(id), 'comments'] as const,
};

followNotifications('task', taskKeys.all);

export const useTaskList = (view: TaskView) =>
  useInfiniteQuery({
    ...pagedQuery(taskKeys.list({ view }), page => taskApi.getList({ view, ...page })),
    // A task that is completed between one page and the next comes with both.
    select: ({ pages }) => [
      ...new Map(pages.flatMap(({ data }) => data).map(task => [task.id, task])).values(),
    ],
    ...ALWAYS_STALE,
  });

export const useTaskDetail = (id: TaskId | null) =>
  useQuery({
    queryKey: taskKeys.detail(id ?? 0),
    queryFn: id === null ? skipToken : () => taskApi.getDetail(id),
    ...ALWAYS_STALE,
  });

export const useTaskComments = (id: TaskId | null) =>
  useQuery({
    queryKey: taskKeys.comments(id ?? 0),
    queryFn: id === null ? skipToken : () => taskApi.getComments(id),
    ...ALWAYS_STALE,
  });

export const useCreateTask = () => useChange(taskApi.create, () => [taskKeys.lists()]);

export const useUpdateTask = () =>
  useChange(
    ({ id, data }: { id: TaskId; data: TaskUpdate }) => taskApi.update(id, data),
    ({ id }) => keysOf(id),
  );

export const useDeleteTask = () =>
  useChange(
    async (id: TaskId) => {
      await taskApi.remove(id);
      queryClient.removeQueries({ queryKey: taskKeys.detail(id) });
    },
    () => [taskKeys.lists()],
  );

/** With the status and the version that the screen shows. */
type Toggle = { taskId: TaskId } & Pick<Task, 'status' | 'version'>;

/** An open task flips at once. Done when the new version is here, which the next toggle needs. */
export const useToggleTaskComplete = () =>
  useMutation({
    mutationFn: ({ taskId, status, version }: Toggle) =>
      status === TaskStatus.open
        ? taskApi.complete(taskId, version)
        : taskApi.reopen(taskId, version),
    async onMutate({ taskId }) {
      const queryKey = taskKeys.detail(taskId);
      await queryClient.cancelQueries({ queryKey });
      const before = queryClient.getQueryData<Task>(queryKey);
      if (!before) return undefined;
      const status = before.status === TaskStatus.open ? TaskStatus.completed : TaskStatus.open;
      queryClient.setQueryData<Task>(queryKey, { ...before, status });
      return before;
    },
    onError(_error, { taskId }, before) {
      // Not into a cache that has been emptied for somebody else meanwhile.
      queryClient.setQueryData<Task>(taskKeys.detail(taskId), flipped => flipped && before);
    },
    async onSettled(_result, error, { taskId }) {
      const fetches = keysOf(taskId).map(queryKey => queryClient.invalidateQueries({ queryKey }));
      if (!error) await Promise.all(fetches);
    },
  });

export const useCreateSubtask = () =>
  useChangeWithin<{ title: string }>(({ taskId, title }) => taskApi.createSubtask(taskId, title));

export const useUpdateSubtask = () =>
  useChangeWithin<{ subtaskId: string; data: SubtaskPatch }>(({ taskId, subtaskId, data }) =>
    taskApi.updateSubtask(taskId, subtaskId, data),
  );

export const useDeleteSubtask = () =>
  useChangeWithin<{ subtaskId: string }>(({ taskId, subtaskId }) =>
    taskApi.deleteSubtask(taskId, subtaskId),
  );

export const useCreateComment = () =>
  useChangeWithin<{ content: string }>(({ taskId, content }) =>
    taskApi.createComment(taskId, content),
  );

export const useDeleteComment = () =>
  useChangeWithin<{ commentId: string }>(async ({ taskId, commentId }) => {
    await taskApi.deleteComment(taskId, commentId);
    dropFromList<TaskComment>(taskKeys.comments(taskId), ({ id }) => id === commentId);
  });

export const useMarkTaskNotificationRead = () => useChange(taskApi.markNotificationRead, () => []);

const OPERATIONS = {
  useTaskList,
  useTaskDetail,
  useTaskComments,
  useCreateTask,
  useUpdateTask,
  useDeleteTask,
  useToggleTaskComplete,
  useCreateSubtask,
  useUpdateSubtask,
  useDeleteSubtask,
  useCreateComment,
  useDeleteComment,
  useMarkTaskNotificationRead,
};

export const useTasks = () => OPERATIONS;

const keysOf = (id: TaskId) => [taskKeys.detail(id), taskKeys.lists()];

/** The lists too: their cards count subtasks and comments. */
const useChangeWithin = <Variables>(
  change: (variables: Variables & { taskId: TaskId }) => Promise<unknown>,
) => useChange(change, ({ taskId }) => keysOf(taskId));
