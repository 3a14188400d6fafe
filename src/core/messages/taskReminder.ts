/** A reminder of a task carries the task in the place of the conversation that it came from. */

export const taskReminderSource = (taskId: string) => `task-${taskId}`;

export const remindedTaskId = (source: string): string | undefined =>
  /^task-(\d+)$/.exec(source)?.[1];
