/** Reads the extra of a message. People and servers write it: a field of a wrong type counts as missing. */
import { parseOrNothing } from '../json';
import { asFields, asFlag, asList, asNumber, asText, isFields } from '../read';
import {
  type CsExt,
  isMessageKind,
  type Mention,
  type MessageExtra,
  type MessageQuote,
} from './kinds';

/** The extra in an object or in its JSON text; undefined when there is none. */
export function readMessageExtra(value: unknown): MessageExtra | undefined {
  const fields = typeof value === 'string' ? parseOrNothing(value) : value;
  if (!isFields(fields)) return undefined;
  return Object.fromEntries(
    Object.entries(fields).flatMap(([name, field]) => {
      const known = KNOWN.get(name);
      const read = known ? known(field) : field;
      return read === undefined ? [] : [[name, read]];
    }),
  );
}

/** All other fields are taken as they are: they belong to the cards of custom messages. */
const KNOWN = new Map<string, (value: unknown) => unknown>([
  ['quote', readQuote],
  ['mentions', readMentions],
  ['to', value => asList(value).flatMap(id => asText(id) ?? [])],
  ['externalShare', value => (isFields(value) ? value : undefined)],
  ['latitude', asNumber],
  ['longitude', asNumber],
  ['address', asText],
  ['duration', asNumber],
  ['width', asNumber],
  ['height', asNumber],
  ['fileName', asText],
  ['fileSize', asNumber],
  ['mimeType', asText],
  ['thumbnailUrl', asText],
  ['cardId', asText],
  ['cardVersion', asNumber],
  ['cs', readCs],
  ['isAi', asFlag],
  ['riskLevel', asNumber],
  ['riskType', asText],
  ['assistantTask', readAssistantTask],
  ['voiceText', asText],
]);

function readQuote(value: unknown): MessageQuote | undefined {
  if (!isFields(value)) return undefined;
  return {
    id: asText(value.id) ?? '',
    content: asText(value.content) ?? '',
    senderName: asText(value.senderName) ?? '',
    type: isMessageKind(value.type) ? value.type : 'text',
  };
}

/** A list of users, or of their ids as other clients write it; each user once. */
function readMentions(value: unknown): Mention[] {
  const mentions = new Map<string, Mention>();
  for (const item of asList(value)) {
    const userId = asText(typeof item === 'string' ? item : asFields(item).userId);
    if (!userId || mentions.has(userId)) continue;
    mentions.set(userId, { userId, nickname: asText(asFields(item).nickname) ?? '' });
  }
  return [...mentions.values()];
}

export const normalizeMentionUserIds = (mentions: unknown) =>
  readMentions(mentions).map(({ userId }) => userId);

function readCs(value: unknown): CsExt | undefined {
  if (!isFields(value)) return undefined;
  const text = (field: unknown) => (typeof field === 'string' ? field : undefined);
  return {
    sessionId: typeof value.sessionId === 'number' ? value.sessionId : undefined,
    logicalId: text(value.logicalId),
    role: text(value.role),
    senderUsername: text(value.senderUsername),
    senderName: text(value.senderName),
    senderAvatar: text(value.senderAvatar),
  };
}

function readAssistantTask(value: unknown): { taskId: string } | undefined {
  const taskId = asText(asFields(value).taskId);
  return taskId ? { taskId } : undefined;
}
