/** What the stand-in reads of the context that a phone sends. */
import { MESSAGE_KINDS } from '../../src/assistant/context/input';
import { summarizeMessage } from '../../src/core/messages/summary';
import { asFields, asList, asNumber, asText, asTexts } from '../../src/core/read';

export type Request = ReturnType<typeof readRequest>;

export function readRequest(value: unknown) {
  const { messages, capabilities, previousActions, contextData } = asFields(value);
  return {
    ...asTexts(
      value,
      'requestId',
      'surface',
      'conversationName',
      'userPrompt',
      'requestedOperationCode',
    ),
    messages: asList(messages).map(message => ({
      ...asTexts(message, 'id', 'senderId', 'senderName', 'senderRole'),
      ...wordsOf(message),
    })),
    capabilities: asList(capabilities).map(capability =>
      asTexts(capability, 'operationCode', 'name', 'riskLevel', 'repeatPolicy'),
    ),
    previousActions: asList(previousActions).map(action =>
      asTexts(action, 'operationCode', 'status'),
    ),
    contextData: asFields(contextData),
  };
}

/** Only a text has words of its own. Of the rest come addresses and records, which nobody reads. */
function wordsOf(message: unknown) {
  const { msgType, content } = asFields(message);
  const [type = 'text', text = ''] = [MESSAGE_KINDS[asNumber(msgType) ?? 0], asText(content)];
  const summary = summarizeMessage({ type, content: text });
  const isText = (type === 'text' || type === 'markdown') && summary === text;
  // "[custom] 视频通话"
  const note = /^\[(?:custom|action)\] ([^{].*)/.exec(text)?.[1];
  return { isText, content: note ?? summary };
}
