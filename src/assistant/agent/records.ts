/** Reads the records of an agent's session. What is malformed is skipped. */
import { asFields, asList, type Fields, isFields } from '../../core/read';
import { stringParam } from '../actions/params';

/** Of the last message that has any; else ''. */
export const extractAssistantTextFromRecords = (records: unknown): string =>
  eventsOf(records, 'assistant/message')
    .map(({ message }) => extractAssistantText(asFields(message).content))
    .findLast(text => text.trim() !== '') ?? '';

/** Null unless the last turn that has ended has failed. */
export function extractTurnEndError(records: unknown): string | null {
  const reason = eventsOf(records, 'turn/end')
    .map(data => data.reason)
    .findLast(isFields);
  if (reason?.kind !== 'error') return null;
  return stringParam(asFields(reason.error).message, reason.message, '模型处理失败');
}

const extractAssistantText = (content: unknown): string =>
  asList(content)
    .map(asFields)
    .map(({ type, kind, text }) =>
      (type ?? kind) === 'text' && typeof text === 'string' ? text : '',
    )
    .join('');

const eventsOf = (records: unknown, wanted: string): Fields[] =>
  asList(records)
    .map(asFields)
    .filter(({ type, event }) => type === 'event' && asFields(event).type === wanted)
    .map(({ event }) => asFields(asFields(event).data));
