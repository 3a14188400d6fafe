/** The task service of the main server. */
import { http } from '../auth/http/http';
import { path } from '../core/path';
import type { PageRequest } from '../core/query/pagedQuery';
import { asFields, asList } from '../core/read';
import {
  readComment,
  readTask,
  type Task,
  type TaskComment,
  type TaskId,
  type TaskPayload,
  type TaskSubtask,
  type TaskUpdate,
  type TaskView,
} from './task';

interface TaskListParams extends PageRequest {
  view: TaskView;
}

export type SubtaskPatch = Partial<Omit<TaskSubtask, 'id'>>;

export const taskApi = {
  async getList(params: TaskListParams): Promise<{ data: Task[] }> {
    const page = asFields(await http.post('/task/page', params));
    return { data: asList(page.data).map(readTask) };
  },
  create: async (payload: TaskPayload) => readTask(await http.post('/task', payload)),
  getDetail: async (id: TaskId) => readTask(await http.get(path`/task/${id}`)),
  update: async (id: TaskId, payload: TaskUpdate) => http.put(path`/task/${id}`, payload),
  remove: async (id: TaskId) => http.delete(path`/task/${id}`),

  complete: async (id: TaskId, version: number) =>
    http.post(path`/task/${id}/complete`, undefined, { params: { version } }),
  reopen: async (id: TaskId, version: number) =>
    http.post(path`/task/${id}/reopen`, undefined, { params: { version } }),

  createSubtask: async (id: TaskId, title: string) =>
    http.post(path`/task/${id}/subtasks`, { title }),
  updateSubtask: async (id: TaskId, subtaskId: string, patch: SubtaskPatch) =>
    http.put(path`/task/${id}/subtasks/${subtaskId}`, patch),
  deleteSubtask: async (id: TaskId, subtaskId: string) =>
    http.delete(path`/task/${id}/subtasks/${subtaskId}`),

  getComments: async (id: TaskId): Promise<TaskComment[]> =>
    asList(await http.get(path`/task/${id}/comments`)).map(readComment),
  createComment: async (id: TaskId, content: string) =>
    http.post(path`/task/${id}/comments`, { content }),
  deleteComment: async (id: TaskId, commentId: string) =>
    http.delete(path`/task/${id}/comments/${commentId}`),

  markNotificationRead: async (notificationId: string) =>
    http.post(path`/task/notifications/${notificationId}/read`),
};
