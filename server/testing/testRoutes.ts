/**
 * What tests in a browser need to know, and the switches they throw, below "/test":
 *
 *   GET    /sms-code?phone=…        {code}: the newest sent to this phone
 *   GET    /captcha?captchaId=…     {answer}; without the id that of the newest picture
 *   GET    /client-log              the error reports that phones have sent
 *   POST   /desktop                 {qrcode}: what a desktop shows to be signed in
 *   GET    /desktop?qrcode=…        {userId}: who has approved it
 *   POST   /faults                  one of the fault texts below; they add up
 *   DELETE /faults                  all is well again
 *
 *   {"path": "/api/auth/login", "status": 500, "body": {…}}   answers requests to the path so
 *   {"path": "/api/auth/login", "delay": 2000}                answers them later
 *   {"typeu": 1, "direction": "out", "verdict": "drop"}       or "duplicate", "disconnect", {"delay": 500}
 *   {"split": [1, 3]}                                         cuts what goes out into such pieces
 *
 * "times" limits a fault to the first so many requests or packets.
 */
import { Hono } from 'hono';
import type { AccountsSide } from '../accounts';
import type { Context } from '../context';
import { clientReports } from '../operator/clientLog';
import type { Faults, PacketRule, RequestRule } from './faults';

export function testRoutes(context: Context, { verification, desktopSignIn }: AccountsSide): Hono {
  const routes = new Hono();
  routes.get('/sms-code', request =>
    request.json({ code: verification.lastCode(request.req.query('phone') ?? '') }),
  );
  routes.get('/captcha', request =>
    request.json({ answer: verification.captchaAnswer(request.req.query('captchaId')) }),
  );
  routes.get('/client-log', request => request.json(clientReports(context)));

  routes.post('/desktop', request =>
    request.json({ qrcode: DESKTOP_CODE + desktopSignIn.begin() }),
  );
  routes.get('/desktop', request => {
    const qrToken = request.req.query('qrcode')?.replace(DESKTOP_CODE, '') ?? '';
    return request.json({ userId: desktopSignIn.approvedBy(qrToken) });
  });

  routes.post('/faults', async request => {
    throwFault(context.faults, await request.req.json<Fault>());
    return request.body(null, 204);
  });
  routes.delete('/faults', request => {
    context.faults.clear();
    return request.body(null, 204);
  });
  return routes;
}

const DESKTOP_CODE = 'vey://login/';

type Fault =
  | ({ path: string; times?: number } & NonNullable<ReturnType<RequestRule>>)
  | {
      typeu?: number;
      direction?: 'in' | 'out';
      verdict: NonNullable<ReturnType<PacketRule>>;
      times?: number;
    }
  | { split: number[] };

function throwFault(faults: Faults, fault: Fault): void {
  if ('split' in fault) {
    faults.split(fault.split);
    return;
  }
  let left = fault.times ?? Number.POSITIVE_INFINITY;
  const strikes = () => {
    left -= 1;
    return left >= 0;
  };
  if ('path' in fault) {
    faults.onRequest(({ path }) => (path === fault.path && strikes() ? fault : undefined));
  } else {
    const { typeu, direction, verdict } = fault;
    faults.onPacket((packet, at) => {
      const isMeant =
        (typeu === undefined || packet.typeu === typeu) &&
        (direction === undefined || at.direction === direction);
      return isMeant && strikes() ? verdict : undefined;
    });
  }
}
