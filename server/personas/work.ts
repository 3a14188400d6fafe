/** Keeps the assistants' tasks, moves them along their script, and reports in the chat. */

import { shared } from '../feature';
import { objectsOf } from '../objects/objects';
import { collection } from '../records/collection';
import { Refusal } from '../replies';
import { timed } from '../ticking';
import { memoriesOf } from './memories';
import { type Persona, personasOf } from './personas';
import { DEMO, interrupt, isBusy, type Moment, proceed, type Task } from './script';

const STEP = 800;
const LONGEST_GOAL = 2_000;
const LONGEST_TITLE = 30;

const REPORTS: Partial<Record<Task['status'], string>> = {
  queued: '已开始排队，点这条消息查看进度。',
  waiting_input: '有一个问题需要你回答，点这条消息查看。',
  waiting_approval: '有一步需要你授权，点这条消息查看。',
  completed: '已完成，点这条消息查看结果。',
  failed: '没有完成，点这条消息可以重试。',
  interrupted: '中断了，点这条消息可以重试。',
};

export const newTask = (assistant: Persona, goal: string, { id, at }: Moment): Task => ({
  id,
  personaId: assistant.id,
  ownerId: assistant.ownerId,
  goal: goal.slice(0, LONGEST_GOAL),
  isRetry: false,
  status: 'queued',
  createdAt: at,
  events: [],
});

export function titleOf({ goal }: Task): string {
  const letters = [...goal.replace(/\s+/g, ' ')];
  return letters.slice(0, LONGEST_TITLE).join('') + (letters.length > LONGEST_TITLE ? '…' : '');
}

/** What the assistant writes when its task has come this far, if anything. */
export function reportOn(task: Task) {
  const report = REPORTS[task.status];
  const ext = { assistantTask: { taskId: task.id } };
  return report ? { content: `${DEMO}任务“${titleOf(task)}”${report}`, ext } : undefined;
}

export const workOf = shared(context => {
  const { changes, nextId, now } = context;
  const records = collection<Task>(context.database, 'assistant_tasks', {
    owner: 'ownerId',
    // However full their maker's share is, each can still end: a line among its events.
    smallChange: 250,
  });
  const personas = personasOf(context);
  const timers = new Set<NodeJS.Timeout>();
  const moment = (): Moment => ({ id: nextId(), at: now() });

  // The service went down in the middle of these. Those that wait for the user go on waiting.
  for (const task of records.find(isBusy)) records.put(interrupt(task, moment()));

  function keep(assistant: Persona, task: Task): void {
    records.put(task);
    if (task.status !== 'completed') return;
    const content = `完成过任务“${titleOf(task)}”，读者是：${task.answer}`;
    memoriesOf(context).add(assistant, { source: 'long', category: '历史任务', content });
  }

  function save(task: Task): Task {
    const assistant = personas.require(task.ownerId, task.personaId);
    keep(assistant, task);
    const report = reportOn(task);
    if (report) personas.say(assistant, report.content, report.ext);
    if (isBusy(task)) changes.afterwards(() => proceedSoon(task.id));
    return task;
  }

  function proceedSoon(id: string): void {
    const takeStep = () => {
      timers.delete(timer);
      const task = records.get(id);
      if (!task || !isBusy(task)) return;
      const assistant = personas.require(task.ownerId, task.personaId).details;
      const workplace = { assistant, store: objectsOf(context).put };
      changes.run(() => save(proceed(task, moment(), workplace)));
    };
    const timer = setTimeout(timed(context, takeStep), STEP);
    timers.add(timer.unref());
  }

  return {
    /** Stores a task as it is: nothing is reported, and it doesn't go on. */
    keep,

    /** The newest first. */
    of: (ownerId: string) => records.of(ownerId).reverse(),

    require(ownerId: string, id: string): Task {
      const task = records.get(id);
      if (task?.ownerId !== ownerId) throw new Refusal('000404', '任务不存在');
      return task;
    },

    begin: (assistant: Persona, goal: string, { isRetry = false } = {}) =>
      changes.run(() => save({ ...newTask(assistant, goal, moment()), isRetry })),

    change: (happen: (moment: Moment) => Task) => changes.run(() => save(happen(moment()))),

    removeAllOf(personaId: string): void {
      const own = records.find(task => task.personaId === personaId, personaId);
      for (const { id } of own) records.remove(id);
    },

    stop(): void {
      for (const timer of timers) clearTimeout(timer);
    },
  };
});
