/** What the stand-in reads of the context that a phone sends. */
import { asFields, asList, asTexts } from '../../src/core/read';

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
    messages: asList(messages).map(message =>
      asTexts(message, 'id', 'senderId', 'senderName', 'senderRole', 'content'),
    ),
    capabilities: asList(capabilities).map(capability =>
      asTexts(capability, 'operationCode', 'name', 'riskLevel', 'repeatPolicy'),
    ),
    previousActions: asList(previousActions).map(action =>
      asTexts(action, 'operationCode', 'status'),
    ),
    contextData: asFields(contextData),
  };
}
