/** Following an assistant's tasks, and looking into its memory. */

import { asOneOf, asTexts } from '../../src/core/read';
import { beijingTime } from '../../src/core/time/beijingTime';
import type { Api, Context } from '../context';
import { readCount } from '../records/paging';
import { bodyOf, Refusal, success } from '../replies';
import { memoriesOf } from './memories';
import { personasOf } from './personas';
import { cancel, decide, type Task, takeAnswer } from './script';
import { titleOf, workOf } from './work';

export function addAssistantRoutes(api: Api, context: Context): void {
  const [personas, work, memories] = [personasOf(context), workOf(context), memoriesOf(context)];

  api.get('/assistant/tasks', request => {
    const { personaId, limit } = request.req.query();
    const tasks = work
      .of(request.var.account.id)
      .filter(task => !personaId || task.personaId === personaId);
    return success(tasks.slice(0, readCount(limit, 50, 200)).map(showTask));
  });

  api.get('/assistant/tasks/:id', request => {
    const task = work.require(request.var.account.id, request.req.param('id'));
    return success({
      task: showTask(task),
      events: showEvents(task),
      artifacts: showArtifacts(task),
      approvals: task.approval ? [{ ...task.approval, approvalId: task.approval.id }] : [],
    });
  });

  api.get('/assistant/tasks/:id/events', request => {
    const task = work.require(request.var.account.id, request.req.param('id'));
    const afterSeq = Number(request.req.query('afterSeq')) || 0;
    return success(showEvents(task).filter(({ seq }) => seq > afterSeq));
  });

  api.get('/assistant/tasks/:id/artifacts', request =>
    success(showArtifacts(work.require(request.var.account.id, request.req.param('id')))),
  );

  api.post('/assistant/tasks/:id/cancel', request => {
    const task = work.require(request.var.account.id, request.req.param('id'));
    work.change(moment => cancel(task, moment));
    return success();
  });

  api.post('/assistant/tasks/:id/retry', request => {
    const task = work.require(request.var.account.id, request.req.param('id'));
    if (task.status !== 'failed' && task.status !== 'interrupted') {
      throw new Refusal('000409', '只有失败或中断的任务可以重试');
    }
    const assistant = personas.require(task.ownerId, task.personaId);
    if (!personas.isEnabled(assistant)) throw new Refusal('000403', '该助手已停用');
    return success(BigInt(work.begin(assistant, task.goal, { isRetry: true }).id));
  });

  api.post('/assistant/tasks/:id/approval', async request => {
    const { approvalId, decision } = asTexts(await bodyOf(request), 'approvalId', 'decision');
    const task = work.require(request.var.account.id, request.req.param('id'));
    if (!asOneOf(decision, ['allow_once', 'reject'])) throw new Refusal('000400', '无效的决定');
    work.change(moment => decide(task, moment, approvalId, decision === 'allow_once'));
    return success();
  });

  api.post('/assistant/tasks/:id/answer', async request => {
    const { questionId, answer } = asTexts(await bodyOf(request), 'questionId', 'answer');
    const task = work.require(request.var.account.id, request.req.param('id'));
    if (answer.trim() === '') throw new Refusal('000400', '回答不能为空');
    work.change(moment => takeAnswer(task, moment, questionId, answer));
    return success();
  });

  api.get('/assistant/:personaId/memories', request => {
    const { id } = personas.require(request.var.account.id, request.req.param('personaId'));
    return success(memories.of(id));
  });

  api.delete('/assistant/:personaId/memories/:id', request => {
    const { personaId, id } = request.req.param();
    const memory = memories
      .of(personas.require(request.var.account.id, personaId).id)
      .find(held => held.id === id && held.source === request.req.query('source'));
    // One that is gone already is as good as deleted.
    if (memory) memories.remove(memory.id);
    return success();
  });
}

const timeText = (instant: number) => beijingTime(instant).replace(' ', 'T');

function showTask(task: Task) {
  const { id, goal, status, plan, resultSummary, errorCode, deviceId, startedAt, createdAt } = task;
  const title = titleOf(task);
  return {
    id: BigInt(id),
    title,
    status,
    resultSummary,
    errorCode,
    deviceId,
    brief: title === goal ? task.events.at(-1)?.title : goal,
    planJson: plan && JSON.stringify(plan),
    startedAt: startedAt && timeText(startedAt),
    createdAt: timeText(createdAt),
  };
}

const showEvents = ({ events }: Task) =>
  events.map(({ id, type, title, at, detail }, index) => ({
    id: BigInt(id),
    seq: index + 1,
    type,
    title,
    createdAt: timeText(at),
    detailJson: detail && JSON.stringify(detail),
  }));

const showArtifacts = ({ artifact }: Task) => (artifact ? [{ ...artifact, kind: 'Markdown' }] : []);
