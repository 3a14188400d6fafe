import type { DisplayMessage } from '../displayMessage';
import { matchAntiFraud } from './words';

const FRAUD = '该消息可能涉及诈骗，请勿转账或泄露个人信息';
const VIOLATION = '该消息可能包含违规内容，请注意甄别';

const WARNINGS = new Map([
  ['PORN', VIOLATION],
  ['POLITICS', VIOLATION],
  ['VIOLENCE', VIOLATION],
  ['ILLEGAL', VIOLATION],
]);

/** The warning below a message, or null. The server's verdict goes before the words of the text. */
export function resolveRiskWarning({
  type,
  content,
  extra,
}: Pick<DisplayMessage, 'type' | 'content' | 'extra'>): string | null {
  if (extra?.riskLevel === 1) return WARNINGS.get(extra.riskType ?? '') ?? FRAUD;
  const isText = type === 'text' || type === 'markdown';
  return isText && matchAntiFraud(content) ? FRAUD : null;
}
