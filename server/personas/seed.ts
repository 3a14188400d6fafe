/** Characters to talk to, and assistants that have worked for their makers. */

import type { Fields } from '../../src/core/read';
import { MINUTE } from '../../src/core/time/durations';
import type { Account, Context } from '../context';
import { friendshipsOf } from '../friends/friendships';
import { morningAgo, postedLongAgo } from '../im/seed/seed';
import { objectsOf } from '../objects/objects';
import { readDetails } from './details';
import { memoriesOf } from './memories';
import { greetingOf, type Persona, personasOf } from './personas';
import { decide, isBusy, proceed, type Task, takeAnswer } from './script';
import { MAKERS, type Maker, type Order } from './seedTexts';
import { newTask, reportOn, workOf } from './work';

export function seedPersonas(context: Context, people: readonly Account[]): void {
  for (const maker of MAKERS) {
    const owner = people.find(({ nickname }) => nickname === maker.profile.name);
    if (owner) seedMaker(context, owner.id, maker);
  }
}

function seedMaker(context: Context, ownerId: string, maker: Maker): void {
  const personas = personasOf(context);
  const post = postedLongAgo(context);

  function introduce(type: Persona['type'], given: Fields): Persona {
    const persona = personas.add(ownerId, type, readDetails(given));
    friendshipsOf(context).befriend(ownerId, persona.id);
    post({ from: persona.id, to: { friendId: ownerId }, content: greetingOf(persona) });
    return persona;
  }

  personas.profiles.put({ id: ownerId, ...readDetails(maker.profile) });
  introduce('character', maker.character);
  const assistant = introduce('assistant', maker.assistant);
  const content = maker.preference;
  memoriesOf(context).add(assistant, { source: 'short', category: '偏好', content });
  for (const order of maker.orders) playOrder(context, assistant, order);
}

/** By the script that every task follows, so that those left open can be taken up. */
function playOrder(context: Context, assistant: Persona, order: Order): void {
  const { id: personaId, ownerId } = assistant;
  const { daysAgo, goal, answer } = order;
  const since = morningAgo(context, daysAgo);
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

  let task = newTask(assistant, goal, { id: context.nextId(), at });
  for (let step = next(task); step; step = next(task)) task = step;
  workOf(context).keep(assistant, task);

  post({ from: ownerId, to: { friendId: personaId }, content: goal });
  const report = reportOn(task);
  if (report) post({ from: personaId, to: { friendId: ownerId }, ...report });
}
