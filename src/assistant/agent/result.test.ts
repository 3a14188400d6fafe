import { CHAT_CAPABILITIES } from '../catalogue';
import type { AssistantContextMessage } from '../context/input';
import { parseAssistantResultText } from './result';

const request = {
  requestId: 'r1',
  surface: 'chat' as const,
  capabilities: CHAT_CAPABILITIES,
  messages: [{ id: 'm1' } as AssistantContextMessage],
};
const reply = {
  operationCode: 'chat.generate_reply',
  title: '回复',
  description: '答应下来',
  params: { content: '好的' },
  sourceMessageIds: ['m1'],
  riskLevel: 'low',
  repeatPolicy: 'repeatable',
};
const answer = (change: object) =>
  JSON.stringify({
    protocolVersion: 1,
    requestId: 'r1',
    surface: 'chat',
    actions: [reply],
    ...change,
  });
const withSecond = (change: object) => answer({ actions: [reply, { ...reply, ...change }] });
const failing = (code: string) => expect.objectContaining({ code });

test.each(['%s', '```JSON\n%s\n```', '结果如下：%s 请查收'])(
  'an answer is found in %j',
  wrapping => {
    // What the agent says of an action's state counts for nothing.
    const claimed = { ...reply, status: 'processed', result: { cloudNodeId: '1' } };
    const result = parseAssistantResultText(
      wrapping.replace('%s', answer({ actions: [claimed] })),
      request,
    );
    expect(result.actions).toEqual([
      {
        ...reply,
        name: '生成可直接发送的回复',
        operationId: expect.any(String),
        status: 'pending',
      },
    ]);
    expect(result.progressSummary).toBe('已生成 1 个操作建议');
  },
);

test.each([
  ['INVALID_RESULT_JSON', '抱歉'],
  ['INVALID_RESULT', `[${answer({})}]`],
  ['PROTOCOL_VERSION_MISMATCH', answer({ protocolVersion: '1' })],
  ['REQUEST_ID_MISMATCH', answer({ requestId: 'r0' })],
  ['SURFACE_MISMATCH', answer({ surface: 'task' })],
  ['ACTION_LIMIT_EXCEEDED', answer({ actions: Array(6).fill(null) })],
  ['INVALID_ACTION', withSecond({ params: [] })],
  ['UNKNOWN_CAPABILITY', withSecond({ operationCode: 'cloud_document.rewrite' })],
  ['MISSING_ACTION_PARAM', withSecond({ params: {} })],
  ['INVALID_DIRECT_REPLY', withSecond({ params: { content: '我们[时间待定]见' } })],
  ['INVALID_DIRECT_REPLY', withSecond({ params: { content: '好的… ' } })],
  ['INVALID_SOURCE_MESSAGE', withSecond({ sourceMessageIds: ['m2'] })],
  ['INVALID_SOURCE_MESSAGE', withSecond({ sourceMessageIds: undefined })],
  ['ACTION_POLICY_MISMATCH', withSecond({ repeatPolicy: 'idempotent' })],
])('%s rejects the whole answer (%#)', (code, text) => {
  expect(() => parseAssistantResultText(text, request)).toThrow(failing(code));
});

test.each([
  ['SHORTCUT_ACTION_LIMIT', 'chat.generate_reply', withSecond({})],
  ['SHORTCUT_OPERATION_MISMATCH', 'chat.summarize', answer({})],
])('a shortcut gets only what it asked for: %s', (code, requestedOperationCode, text) => {
  expect(() => parseAssistantResultText(text, { ...request, requestedOperationCode })).toThrow(
    failing(code),
  );
});
