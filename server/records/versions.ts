import { asNumber } from '../../src/core/read';
import { Refusal } from '../replies';

/** The record's next version, for a change that was made to its present one. */
export function nextVersion(record: { version: number }, known: unknown, name: string): number {
  if (asNumber(known) === record.version) return record.version + 1;
  throw new Refusal('000409', `${name}已被修改，请查看最新内容后再试`);
}
