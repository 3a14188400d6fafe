import type { HttpBindings } from '@hono/node-server';
import type { Next, Context as Request } from 'hono';
import { workFor } from '../beside/turns';

/** Goes on with the request when it is this person's turn. */
export const inTurnOf = (userId: string, request: Request, next: Next) =>
  workFor(userId, async () => {
    // They may have waited for long.
    request.var.checkAgain?.();
    const { outgoing } = request.env as HttpBindings;
    // Nobody waits any more for what was asked on a connection that is gone.
    if (request.req.method === 'GET' && outgoing.destroyed) request.res = request.body(null);
    else await next();
  });
