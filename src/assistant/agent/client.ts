/** Carries one analysis to the agent on the user's computer and brings back its checked answer. */
import { messageOf } from '../../core/errors';
import { asFields, asText } from '../../core/read';
import { type AgentDevice, agentRemoteApi } from '../../personas/agentRemoteApi';
import { uuid } from '../../platform/system/crypto';
import type { AssistantAnalyzeInput } from '../context/input';
import { isExpiry, KestoAssistantClientError, openSession, type Rpc } from './connection';
import { AGENT_PRESET, buildAssistantPrompt } from './prompt';
import { extractAssistantTextFromRecords, extractTurnEndError } from './records';
import {
  AIAssistantParseError,
  type AssistantAnalyzeResult,
  parseAssistantResultText,
} from './result';

const STEPS = {
  starting: { message: '正在连接电脑智能体…', percent: 5 },
  connecting: { message: '正在建立安全通道…', percent: 10 },
  'reading-context': { message: '正在读取当前页面上下文…', percent: 20 },
  analyzing: { message: '正在分析当前会话…', percent: 45 },
  'generating-params': { message: '正在整理操作建议…', percent: 70 },
  validating: { message: '正在校验操作参数…', percent: 85 },
};

/** A step on the way. How it has ended, the promise tells. */
export interface AssistantProgress {
  phase: keyof typeof STEPS;
  message: string;
  percent: number;
}

interface AssistantAnalyzeOptions {
  /** By default the first computer that is ready. */
  deviceId?: string;
  signal?: AbortSignal;
  onProgress?(step: AssistantProgress): void;
}

const CALL_TIMEOUT = 30_000;
const SHORTEST_WAIT = 1000;
/** How much longer than the agent may hold a call the network may take with it. */
const WAIT_MARGIN = 10_000;

const DEFAULTS = {
  ...agentRemoteApi,
  fetchImpl: (url: string, request: RequestInit) => fetch(url, request),
  now: () => Date.now(),
  analysisTimeoutMs: 120_000,
  waitTimeoutMs: 20_000,
};

export class KestoAssistantClient {
  private readonly deps: typeof DEFAULTS;

  constructor(overrides: Partial<typeof DEFAULTS> = {}) {
    this.deps = { ...DEFAULTS, ...overrides };
  }

  /** Rejects with a sentence for the user. */
  async analyze(
    input: AssistantAnalyzeInput,
    options: AssistantAnalyzeOptions = {},
  ): Promise<AssistantAnalyzeResult> {
    try {
      return parseAssistantResultText(await this.ask(input, options), input);
    } catch (error) {
      if (options.signal?.aborted) fail('CANCELLED', '已取消 AI 助手分析');
      if (error instanceof KestoAssistantClientError || error instanceof AIAssistantParseError)
        throw error;
      fail('ANALYZE_FAILED', messageOf(error, 'AI 助手分析失败'));
    }
  }

  private async ask(
    input: AssistantAnalyzeInput,
    { deviceId, signal, onProgress }: AssistantAnalyzeOptions,
  ): Promise<string> {
    const { now, analysisTimeoutMs, listDevices, requestTicket, fetchImpl } = this.deps;
    const report = (phase: keyof typeof STEPS) => onProgress?.({ phase, ...STEPS[phase] });
    const deadline = now() + analysisTimeoutMs;
    report('starting');
    const device = selectDevice(await listDevices(), deviceId);
    report('connecting');

    const converse = async () => {
      const { url } = await requestTicket(device.deviceId);
      const rpc = await openSession(url, { fetchImpl, signal });
      report('reading-context');
      const session = await rpc('session/create', { agentPreset: AGENT_PRESET }, CALL_TIMEOUT);
      const sessionId =
        asText(asFields(session).sessionId) ??
        fail('SESSION_CREATE_FAILED', '电脑端未返回有效会话');
      report('analyzing');
      const content = [{ type: 'text', text: buildAssistantPrompt(input) }];
      await rpc(
        'session/prompt',
        { requestId: uuid(), sessionId, mode: 'queue', content },
        CALL_TIMEOUT,
      );
      report('generating-params');
      const answer = await this.waitForResult(rpc, sessionId, deadline);
      report('validating');
      return answer;
    };
    // A session that has expired gets one new ticket, and no more time.
    return converse().catch(error => {
      const hasExpired = error instanceof KestoAssistantClientError && isExpiry(error.status);
      if (hasExpired && !signal?.aborted) return converse();
      throw error;
    });
  }

  private async waitForResult(rpc: Rpc, sessionId: string, deadline: number): Promise<string> {
    const { now, waitTimeoutMs } = this.deps;
    while (now() < deadline) {
      const timeoutMs = Math.min(waitTimeoutMs, Math.max(SHORTEST_WAIT, deadline - now()));
      const request = { sessionId, timeoutMs, maxMessages: 20 };
      const { output, reason } = asFields(
        await rpc('session/wait', request, timeoutMs + WAIT_MARGIN),
      );
      const { records } = asFields(output);
      const error = extractTurnEndError(records);
      if (error) fail('KESTO_TURN_FAILED', `电脑端模型处理失败：${error}`);
      const answer = extractAssistantTextFromRecords(records);
      if (answer) return answer;
      if (reason === 'input-required')
        fail('INPUT_REQUIRED', '电脑端 AI 需要补充信息，请在电脑上完成后再试');
      if (reason === 'idle') fail('EMPTY_RESULT', 'AI 未返回分析结果');
    }
    fail('ANALYSIS_TIMEOUT', 'AI 分析超时，请稍后重试');
  }
}

export const kestoAssistantClient = new KestoAssistantClient();

function selectDevice(devices: readonly AgentDevice[], wanted?: string): AgentDevice {
  if (devices.length === 0) fail('NO_DEVICE', '电脑上的澄语未在线，请先打开电脑端澄语');
  const candidates = devices.filter(({ deviceId }) => !wanted || deviceId === wanted);
  if (candidates.length === 0) fail('NO_DEVICE', '没有找到在线的电脑');
  return (
    candidates.find(({ kestoReady }) => kestoReady) ??
    fail('KESTO_NOT_READY', '电脑端 AI 服务尚未就绪，请稍后重试')
  );
}

function fail(code: string, message: string): never {
  throw new KestoAssistantClientError(message, code);
}
