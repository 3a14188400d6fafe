/** The share tasks on the device: one record for all of them, and a folder of files for each. */
import { parseOrNothing } from '../../core/json';
import { asList } from '../../core/read';
import { files } from '../../platform/storage/files';
import { keyValue } from '../../platform/storage/keyValue';
import { type IncomingShareTask, readShareTask } from './shareTask';

const KEY = 'incoming-share-tasks';

export const folderOf = (taskId: string) =>
  `${files.documentDirectory}/shares/${encodeURIComponent(taskId)}`;

/** Each reads before it writes, so they must take turns. They reject when the device fails. */
export const storedShares = {
  async getPendingTasks(): Promise<IncomingShareTask[]> {
    const stored = parseOrNothing((await keyValue.getItem(KEY)) ?? '[]');
    return asList(stored).flatMap(task => readShareTask(task) ?? []);
  },

  saveTask: (task: IncomingShareTask) => replace(task.id, [task]),

  async deleteTask(taskId: string): Promise<void> {
    await files.remove(folderOf(taskId));
    await replace(taskId, []);
  },
};

async function replace(taskId: string, by: IncomingShareTask[]): Promise<void> {
  const others = (await storedShares.getPendingTasks()).filter(({ id }) => id !== taskId);
  await keyValue.setItem(KEY, JSON.stringify([...others, ...by]));
}
