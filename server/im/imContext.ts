import type { Context } from '../context';
import type { Changes } from './changes';
import type { Delivery } from './delivery';
import type { Logins } from './logins';

/** What the capabilities of the messaging side share. */
export interface ImContext extends Omit<Context, 'im'> {
  changes: Changes;
  delivery: Delivery;
  logins: Logins;
}
