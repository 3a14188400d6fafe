/** The main server's "/assistant" calls: an assistant's tasks and its memory. */
import { http } from '../../auth/http/http';
import { path } from '../../core/path';
import { asFields, asList, asNumber, asText, asTexts, isFields } from '../../core/read';

export type AssistantTask = ReturnType<typeof readTask>;
export type AssistantTaskEvent = ReturnType<typeof readEvent>;
export type AssistantArtifact = ReturnType<typeof readArtifact>;
export type AssistantApproval = ReturnType<typeof readApproval>;
export type AssistantMemoryItem = ReturnType<typeof readMemory>;
export type TaskDetail = ReturnType<typeof readTaskDetail>;
export type Decision = 'allow_once' | 'reject';

const taskPath = (id: string) => path`/assistant/tasks/${id}`;

export const assistantApi = {
  listTasks: async (params: { personaId?: string; limit: number }) =>
    asList(await http.get('/assistant/tasks', { params })).map(readTask),
  getTask: async (id: string) => readTaskDetail(await http.get(taskPath(id))),
  getEvents: async (id: string, afterSeq = 0) =>
    asList(await http.get(`${taskPath(id)}/events`, { params: { afterSeq } })).map(readEvent),
  getArtifacts: async (id: string) =>
    asList(await http.get(`${taskPath(id)}/artifacts`)).map(readArtifact),

  cancel: (id: string) => http.post<unknown>(`${taskPath(id)}/cancel`),

  /** Resolves to the id of the new task. */
  async retry(id: string): Promise<string> {
    const newId = asText(await http.post(`${taskPath(id)}/retry`));
    if (!newId) throw new Error('The reply names no task');
    return newId;
  },

  decideApproval: (id: string, approvalId: string, decision: Decision) =>
    http.post<unknown>(`${taskPath(id)}/approval`, { approvalId, decision }),
  answer: (id: string, questionId: string, answer: string) =>
    http.post<unknown>(`${taskPath(id)}/answer`, { questionId, answer }),

  listMemories: async (personaId: string) =>
    asList(await http.get(path`/assistant/${personaId}/memories`)).map(readMemory),
  deleteMemory: (personaId: string, memoryId: string, source: 'short' | 'long') =>
    http.delete<unknown>(path`/assistant/${personaId}/memories/${memoryId}`, {
      params: { source },
    }),
};

export function readTaskDetail(value: unknown) {
  const { task, events, artifacts, approvals } = asFields(value);
  if (!isFields(task)) throw new Error('The reply holds no task');
  return {
    task: readTask(task),
    events: asList(events).map(readEvent),
    artifacts: asList(artifacts).map(readArtifact),
    approvals: asList(approvals).map(readApproval),
  };
}

const readTask = (value: unknown) => ({
  ...asTexts(value, 'id', 'title', 'brief', 'status', 'planJson', 'resultSummary', 'errorCode'),
  ...asTexts(value, 'deviceId', 'startedAt', 'createdAt'),
});

const readEvent = (value: unknown) =>
  asTexts(value, 'id', 'type', 'title', 'createdAt', 'detailJson');

const readArtifact = (value: unknown) => ({
  ...asTexts(value, 'id', 'name', 'kind', 'ossUrl'),
  size: asNumber(asFields(value).size) ?? 0,
});

const readApproval = (value: unknown) =>
  asTexts(value, 'id', 'approvalId', 'toolName', 'reason', 'status');

const readMemory = (value: unknown) => asTexts(value, 'id', 'source', 'category', 'content');
