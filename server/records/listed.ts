import { Refusal } from '../replies';

/**
 * For what one person puts into the lists of others. Those are sent whole, at each look at them: with
 * long texts in them they would never arrive. `most` is in characters, as JSON.
 */
export function refuseTooLong(listed: object, most: number): void {
  if (JSON.stringify(listed).length > most) {
    throw new Refusal('000413', '内容过长，请精简后再试');
  }
}
