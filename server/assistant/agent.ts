/** One user's agent: the three calls of a conversation, and what it was asked lately. */
import { randomUUID } from 'node:crypto';
import { setTimeout as wait } from 'node:timers/promises';
import { parseOrNothing } from '../../src/core/json';
import { asFields, asList, asText, type Fields } from '../../src/core/read';
import { plan } from './plan';
import { readRequest } from './request';

/** Long enough to see the orb at work. */
const THINKING = 400;
const KEPT = 10;

export interface Exchange {
  subject: string;
  question: string;
  outcome: string;
}

interface Conversation {
  /** What the next wait hands over. */
  records: object[];
  exchange?: Exchange;
}

export type Agent = ReturnType<typeof createAgent>;

export function createAgent() {
  const conversations = new Map<unknown, Conversation>();

  function create() {
    const sessionId = randomUUID();
    conversations.set(sessionId, { records: [] });
    // No client ever ends one.
    if (conversations.size > KEPT) conversations.delete(conversations.keys().next().value);
    return success({ sessionId });
  }

  return {
    async call(method: string, { sessionId, content }: Fields) {
      if (method === 'session/create') return create();
      const conversation = conversations.get(sessionId);
      if (!conversation) return failure('SESSION_NOT_FOUND', '会话不存在');
      if (method === 'session/prompt') {
        Object.assign(conversation, answer(asText(asFields(asList(content)[0]).text) ?? ''));
        return success({ accepted: true });
      }
      if (method !== 'session/wait') return failure('UNKNOWN_METHOD', '不支持的调用');
      await wait(THINKING);
      return success({ output: { records: conversation.records.splice(0) }, reason: 'idle' });
    },

    /** The latest first. */
    history: (): Exchange[] =>
      [...conversations.values()].flatMap(({ exchange }) => exchange ?? []).reverse(),
  };
}

/** The request stands on the prompt's last line. */
function answer(prompt: string): Conversation {
  const request = readRequest(parseOrNothing(prompt.slice(prompt.lastIndexOf('\n') + 1)));
  if (!request.requestId) {
    return {
      records: [event('turn/end', { reason: { kind: 'error', message: '请求中没有页面上下文' } })],
    };
  }
  const result = plan(request);
  const content = [{ type: 'text', text: JSON.stringify(result) }];
  return {
    records: [
      event('assistant/message', { message: { content } }),
      event('turn/end', { reason: { kind: 'completed' } }),
    ],
    exchange: {
      subject: request.conversationName,
      question: request.userPrompt,
      outcome: result.progressSummary,
    },
  };
}

const event = (type: string, data: object) => ({ type: 'event', event: { type, data } });
const success = (value: object) => ({ ok: true, value });
const failure = (code: string, message: string) => ({ ok: false, error: { code, message } });
