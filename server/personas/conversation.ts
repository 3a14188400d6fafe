/** What a persona does when its maker writes to it. */
import { withEmojiCharacters } from '../../src/core/messages/content';
import { MsgTypeCode } from '../../src/core/messages/kinds';
import { aiOf } from '../ai/ai';
import type { Context } from '../context';
import type { DirectMessage } from '../feature';
import { memoriesOf } from './memories';
import { type Persona, personasOf, promptOf } from './personas';
import { DEMO } from './script';
import { workOf } from './work';

const READABLE: readonly number[] = [MsgTypeCode.text, MsgTypeCode.markdown];
const GREETING = /^([你您]好|在吗|谢谢|hi|hello)\p{P}*$/iu;
const TO_REMEMBER = /^记住[\s:：,，]*(.+)/s;

export function answer(context: Context, { from, to, kind, content }: DirectMessage): void {
  const personas = personasOf(context);
  const persona = personas.get(to);
  if (persona?.ownerId !== from) return;
  const text = withEmojiCharacters(content).trim();

  if (!personas.isEnabled(persona)) {
    const note = `${persona.details.name}已停用，可在“虚拟人格管理”中重新启用`;
    context.im.post({ from: to, to: { friendId: from }, kind: MsgTypeCode.action, content: note });
  } else if (!READABLE.includes(kind) || text === '') {
    personas.say(persona, `${DEMO}我只看得懂文字消息。`);
  } else if (persona.type === 'assistant' && !GREETING.test(text)) {
    takeOrder(context, persona, text);
  } else {
    context.changes.afterwards(() => {
      replyOf(context, persona, text)
        .then(reply => personas.say(persona, reply))
        .catch(error => context.log(`A persona did not answer: ${error}`));
    });
  }
}

export async function replyOf(context: Context, persona: Persona, said: string) {
  const pieces = aiOf(context).reply([
    { role: 'system', content: promptOf(persona) },
    { role: 'user', content: said },
  ]);
  let reply = '';
  for await (const piece of pieces) reply += piece;
  return reply;
}

function takeOrder(context: Context, assistant: Persona, text: string): void {
  const content = TO_REMEMBER.exec(text)?.[1];
  if (!content) {
    workOf(context).begin(assistant, text);
    return;
  }
  const isKept = memoriesOf(context).add(assistant, { source: 'short', category: '偏好', content });
  const reply = isKept ? `记住了：${content}` : '我的记忆已关闭，没有记下来。';
  personasOf(context).say(assistant, DEMO + reply);
}
