/** The words that a company watches for, each with what should happen. */
import type { SensitiveWordAction } from '../../src/im/organizations/records';
import { shared } from '../feature';
import { collection } from '../records/collection';

export interface SensitiveWord {
  id: string;
  tenantId: number;
  word: string;
  action: SensitiveWordAction;
}

export const sensitiveWordsOf = shared(({ database }) =>
  collection<SensitiveWord>(database, 'sensitive_words'),
);
