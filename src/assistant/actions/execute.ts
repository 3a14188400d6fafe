/** Carries out what the person has confirmed, through the app's own features. Nothing is rolled back. */
import { RefusedError } from '../../core/errors';
import type { AssistantSurface } from '../catalogue';
import type { AssistantExecutionContext } from '../context/input';
import type { AssistantAction, AssistantActionResult } from './action';
import { chatOperations } from './chat';
import { cloudOperations } from './cloud';
import { contactOperations } from './contact';
import type { Operations } from './effects';
import { taskOperations } from './task';

const OPERATIONS: Record<AssistantSurface, Operations> = {
  chat: chatOperations,
  task: taskOperations,
  contact: contactOperations,
  cloud_document: cloudOperations,
};

export interface ExecuteOptions {
  /** The person has confirmed this one action by itself. */
  confirmedEach?: boolean;
}

export async function executeAssistantAction(
  action: AssistantAction,
  context: AssistantExecutionContext,
  { confirmedEach }: ExecuteOptions = {},
): Promise<AssistantActionResult> {
  const { operationCode, repeatPolicy } = action;
  if (repeatPolicy === 'confirm_each' && !confirmedEach)
    throw new RefusedError('该操作风险较高，需要逐条确认执行');
  const run = OPERATIONS[context.surface][operationCode];
  if (run) return run(action, context);
  const refusal = context.surface === 'cloud_document' ? '暂不支持的云文档操作' : '暂不支持的操作';
  throw new RefusedError(`${refusal}：${operationCode}`);
}
