import type { HttpBindings } from '@hono/node-server';
import type { Next, Context as Request } from 'hono';
import { workFor } from '../beside/turns';
import type { Accounts, Session } from '../context';

/** Goes on with the request when it is this person's turn. */
export function inTurnOf(
  { id, accountId }: Session,
  accounts: Accounts,
  request: Request,
  next: Next,
): Promise<void> {
  const { incoming, outgoing } = request.env as HttpBindings;
  // Whoever is signed out can't have begun a request before, to finish it later.
  const stopWatching = accounts.onSessionEnd(ended => {
    if (ended.id === id && !incoming.complete) incoming.destroy();
  });
  return workFor(accountId, async () => {
    // Nobody waits any more for what was asked on a connection that is gone.
    if (request.req.method === 'GET' && outgoing.destroyed) request.res = request.body(null);
    else await next();
  }).finally(stopWatching);
}
