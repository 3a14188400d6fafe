import { memoized } from '../../core/memoized';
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
export function resolveRiskWarning(message: DisplayMessage): string | null {
  const { type, extra } = message;
  if (extra?.riskLevel === 1) return WARNINGS.get(extra.riskType ?? '') ?? FRAUD;
  const isText = type === 'text' || type === 'markdown';
  return isText && speaksOfFraud(message) ? FRAUD : null;
}

/** Characters. Half a million, as somebody may send, would hold up a phone for a second. */
const MOST_LOOKED_AT = 20_000;

/** Each text is looked at once, though each further message asks for all of the last hour. */
const speaksOfFraud = memoized(({ content }: DisplayMessage) =>
  matchAntiFraud(content.slice(0, MOST_LOOKED_AT)),
);
