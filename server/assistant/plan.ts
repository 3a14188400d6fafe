/** Chooses among the operations that a request offers, by rules in place of a model. */
import { ASSISTANT_MAX_ACTIONS } from '../../src/assistant/catalogue';
import { asList } from '../../src/core/read';
import { DEMO, proposalsFor, subjectOf } from './proposals';
import type { Request } from './request';

export function plan(request: Request) {
  const { requestId, surface, userPrompt, requestedOperationCode } = request;
  const subject = subjectOf(request.messages);
  const proposals = proposalsFor(request);
  const possible = request.capabilities.flatMap(capability => {
    const proposal = proposals[capability.operationCode];
    return proposal ? [{ ...capability, ...proposal }] : [];
  });

  const isWanted = ({ operationCode, repeatPolicy, name, word }: (typeof possible)[number]) => {
    if (requestedOperationCode) return operationCode === requestedOperationCode;
    if (userPrompt) return userPrompt.includes(word) || userPrompt.includes(name);
    return repeatPolicy !== 'idempotent' || !wasProposed(request, operationCode);
  };
  const actions = possible
    .filter(isWanted)
    // What only copies a text makes way when there are too many.
    .toSorted((one, other) => Number(one.riskLevel === 'low') - Number(other.riskLevel === 'low'))
    .slice(0, ASSISTANT_MAX_ACTIONS)
    .map(({ operationCode, name, description, params, riskLevel, repeatPolicy }) => ({
      operationCode,
      title: name,
      description: DEMO + description,
      params,
      sourceMessageIds: subject ? [subject.id] : [],
      riskLevel,
      repeatPolicy,
    }));

  const words = possible.map(({ word }) => `“${word}”`).join('');
  const help = words
    ? `本地服务没有接入大模型，这里只认得这些词：${words}。`
    : describeList(request);
  return {
    protocolVersion: 1,
    requestId,
    surface,
    progressSummary: `${DEMO}为「${request.conversationName}」生成了 ${actions.length} 个操作建议`,
    answer: DEMO + (actions.length > 0 ? '建议由脚本按关键词生成，执行前请核对内容和时间。' : help),
    actions,
  };
}

const wasProposed = ({ previousActions }: Request, code: string) =>
  previousActions.some(
    ({ operationCode, status }) =>
      operationCode === code && (status === 'pending' || status === 'processed'),
  );

function describeList({ surface, contextData }: Request): string {
  return surface === 'task'
    ? `你有 ${asList(contextData.tasks).length} 个待办任务。打开其中一个，我才能操作它。`
    : `通讯录里有 ${asList(contextData.contacts).length} 位好友。打开一位好友的资料，我才能操作。`;
}
