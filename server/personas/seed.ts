/** The designer has a character to talk to, and an assistant that has worked for her. */
import { MINUTE } from '../../src/core/durations';
import type { Fields } from '../../src/core/read';
import type { Account, Context } from '../context';
import { friendshipsOf } from '../friends/friendships';
import { postedLongAgo } from '../im/seed';
import { objectsOf } from '../objects/objects';
import { readDetails } from './details';
import { memoriesOf } from './memories';
import { greetingOf, type Persona, personasOf } from './personas';
import { decide, isBusy, proceed, type Task, takeAnswer } from './script';
import { reportOn, workOf } from './work';

const OWNER = '王芳';
const DAY = 24 * 60 * MINUTE;

const PROFILE = {
  name: OWNER,
  description: '做界面设计，喜欢把复杂的事画简单',
  gender: '女',
  occupation: '设计师',
  personality: ['乐观', '感性'],
  skills: ['手绘', '摄影'],
  goals: ['养三只猫'],
  userProfile: { location: '上海', identity: '上班族', hobbies: ['阅读', '瑜伽'], mbti: 'ENFP' },
};

const CHARACTER = {
  name: '苏老师',
  description: '退休的美术老师，看稿直率，说话温和',
  gender: '女',
  occupation: '美术老师',
  relationship: '导师',
  personality: ['理性', '幽默'],
  skills: ['手绘', '写作'],
  knowledgeRange: ['设计', '电影'],
  flaws: ['健忘'],
};

const ASSISTANT = {
  name: '设计助理',
  description: '整理评审记录，起草设计说明',
  instructions: '先给结论；不确定时先问我。',
  agentDeviceId: 'demo-desktop',
};

/** The oldest first. Without an answer, a task is still waiting for one. */
const ORDERS = [
  { daysAgo: 12, goal: '整理上周的设计评审记录', answer: '设计组的同事' },
  { daysAgo: 9, goal: '汇总支付失败页面的用户反馈' },
  { daysAgo: 8, goal: '起草空状态插画的使用说明' },
];

export function seedPersonas(context: Context, people: readonly Account[]): void {
  const ownerId = people.find(({ nickname }) => nickname === OWNER)?.id ?? '';
  const personas = personasOf(context);
  const post = postedLongAgo(context);

  function introduce(type: Persona['type'], given: Fields): Persona {
    const persona = personas.add(ownerId, type, readDetails(given));
    friendshipsOf(context).befriend(ownerId, persona.id);
    post({ from: persona.id, to: { friendId: ownerId }, content: greetingOf(persona) });
    return persona;
  }

  personas.profiles.put({ id: ownerId, ...readDetails(PROFILE) });
  introduce('character', CHARACTER);
  const assistant = introduce('assistant', ASSISTANT);
  const content = '文档用短句，配图放在文字前面';
  memoriesOf(context).add(assistant, { source: 'short', category: '偏好', content });
  for (const order of ORDERS) playOrder(context, assistant, order);
}

/** By the script that every task follows, so that those left open can be taken up. */
function playOrder(context: Context, assistant: Persona, order: (typeof ORDERS)[number]): void {
  const { id: personaId, ownerId } = assistant;
  const { daysAgo, goal, answer } = order;
  const since = context.now() - daysAgo * DAY;
  const post = postedLongAgo(context, since);
  let at = since + 10 * MINUTE;
  const moment = () => {
    at += MINUTE;
    return { id: context.nextId(), at };
  };
  const workplace = { assistant: assistant.details, store: objectsOf(context).put };

  function next(task: Task): Task | undefined {
    if (isBusy(task)) return proceed(task, moment(), workplace);
    const awaited = task.events.at(-1)?.id ?? '';
    if (task.status === 'waiting_approval') return decide(task, moment(), awaited, true);
    if (task.status === 'waiting_input' && answer) {
      return takeAnswer(task, moment(), awaited, answer);
    }
    return undefined;
  }

  let task: Task = {
    ...{ id: context.nextId(), personaId, ownerId, goal, isRetry: false },
    ...{ status: 'queued', createdAt: at, events: [] },
  };
  for (let step = next(task); step; step = next(task)) task = step;
  workOf(context).keep(assistant, task);

  post({ from: ownerId, to: { friendId: personaId }, content: goal });
  const report = reportOn(task);
  if (report) post({ from: personaId, to: { friendId: ownerId }, ...report });
}
