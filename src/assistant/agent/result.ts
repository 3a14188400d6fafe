/**
 * The agent's answer is outside input, and what it has read may have been written to mislead it. It
 * is held against the request that it answers; one bad action rejects all of it.
 */
import { parseOrNothing } from '../../core/json';
import { isFields } from '../../core/read';
import { uuid } from '../../platform/system/crypto';
import type { AssistantAction } from '../actions/action';
import { stringParam } from '../actions/params';
import { ASSISTANT_MAX_ACTIONS, type AssistantSurface } from '../catalogue';
import type { AssistantAnalyzeInput } from '../context/input';

export interface AssistantAnalyzeResult {
  protocolVersion: 1;
  requestId: string;
  surface: AssistantSurface;
  progressSummary: string;
  /** To a typed question. */
  answer?: string;
  actions: AssistantAction[];
}

export class AIAssistantParseError extends Error {
  override name = 'AIAssistantParseError';

  constructor(
    message: string,
    readonly code = 'ASSISTANT_PARSE_FAILED',
  ) {
    super(message);
  }
}

type Request = Pick<
  AssistantAnalyzeInput,
  'requestId' | 'surface' | 'capabilities' | 'messages' | 'requestedOperationCode'
>;

const TITLE_LIMIT = 160;
const DESCRIPTION_LIMIT = 500;
/** It trails off, or has a gap to fill in. */
const UNFINISHED = /(\.\.\.|…)$|\{\{[^{}]+\}\}|\[(请填写|待补充|姓名|时间|内容)[^[\]]*\]/;

export function parseAssistantResultText(text: string, request: Request): AssistantAnalyzeResult {
  const { requestId, surface, requestedOperationCode } = request;
  const result = parseAssistantJson(text);
  if (!isFields(result)) reject('INVALID_RESULT', 'AI 返回的分析结果格式无效');
  if (result.protocolVersion !== 1) reject('PROTOCOL_VERSION_MISMATCH', 'AI 分析协议版本不兼容');
  if (result.requestId !== requestId) reject('REQUEST_ID_MISMATCH', 'AI 分析请求 ID 不匹配');
  if (result.surface !== surface) reject('SURFACE_MISMATCH', 'AI 返回了不支持的页面类型');
  const proposed = result.actions;
  if (!Array.isArray(proposed) || proposed.length > ASSISTANT_MAX_ACTIONS)
    reject('ACTION_LIMIT_EXCEEDED', 'AI 返回的操作数量超过限制');
  if (requestedOperationCode) {
    if (proposed.length > 1) reject('SHORTCUT_ACTION_LIMIT', '快捷能力模式只能返回一个操作');
    if (isFields(proposed[0]) && proposed[0].operationCode !== requestedOperationCode)
      reject('SHORTCUT_OPERATION_MISMATCH', '快捷能力模式返回了非目标操作');
  }
  const actions = proposed.map((action, index) => normalizeAction(action, index + 1, request));
  return {
    protocolVersion: 1,
    requestId,
    surface,
    progressSummary: stringParam(result.progressSummary, `已生成 ${actions.length} 个操作建议`),
    answer: stringParam(result.answer) || undefined,
    actions,
  };
}

/** Also from within a code fence, or with prose around it. Long ids keep their digits. */
function parseAssistantJson(text: string): unknown {
  const bare = text.trim().replace(/^```(json)?|```$/gi, '');
  for (const json of [bare, bare.slice(bare.indexOf('{'), bare.lastIndexOf('}') + 1)]) {
    const value = parseOrNothing(json);
    if (value !== undefined) return value;
  }
  reject('INVALID_RESULT_JSON', 'AI 返回的分析结果不是有效 JSON');
}

function normalizeAction(raw: unknown, place: number, request: Request): AssistantAction {
  if (!isFields(raw)) reject('INVALID_ACTION', `第 ${place} 个操作格式无效`);
  const code = stringParam(raw.operationCode);
  if (!code) reject('INVALID_ACTION', `第 ${place} 个操作缺少 operationCode`);
  const capability = request.capabilities.find(({ operationCode }) => operationCode === code);
  if (!capability) reject('UNKNOWN_CAPABILITY', `未知的 AI 操作：${code}`);
  const { name, inputSchema, riskLevel, repeatPolicy } = capability;

  const { params, sourceMessageIds } = raw;
  const title = stringParam(raw.title).slice(0, TITLE_LIMIT);
  const description = stringParam(raw.description).slice(0, DESCRIPTION_LIMIT);
  if (!title || !description || !isFields(params))
    reject('INVALID_ACTION', `操作 ${code} 缺少必要字段`);
  const missing = inputSchema.required?.find(key => !Object.hasOwn(params, key));
  if (missing) reject('MISSING_ACTION_PARAM', `操作 ${code} 缺少参数：${missing}`);
  if (code === 'chat.generate_reply' && !isReadyToSend(stringParam(params.content)))
    reject('INVALID_DIRECT_REPLY', '回复建议必须是无需编辑、可直接发送的完整文本');

  const wasSent = (cited: unknown) => request.messages.some(({ id }) => id === cited);
  if (!Array.isArray(sourceMessageIds) || !sourceMessageIds.every(wasSent))
    reject('INVALID_SOURCE_MESSAGE', `操作 ${code} 引用了无效消息`);
  if (raw.riskLevel !== riskLevel || raw.repeatPolicy !== repeatPolicy)
    reject('ACTION_POLICY_MISMATCH', `操作 ${code} 的策略与能力目录不一致`);

  return {
    operationId: uuid(),
    operationCode: code,
    name,
    title,
    description,
    params,
    sourceMessageIds,
    riskLevel,
    repeatPolicy,
    status: 'pending',
  };
}

const isReadyToSend = (reply: string) => reply !== '' && !UNFINISHED.test(reply);

function reject(code: string, message: string): never {
  throw new AIAssistantParseError(message, code);
}
