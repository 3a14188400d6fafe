/** Desktops that show a QR code and wait for a signed-in phone to approve them. */
import { randomUUID } from 'node:crypto';
import { asText } from '../../src/core/read';
import { MINUTE } from '../../src/core/time/durations';
import type { Api } from '../context';
import { bodyOf, Refusal, success } from '../replies';

const LIFE = 3 * MINUTE;

export function createDesktopSignIn(now: () => number) {
  const waiting = new Map<string, { until: number; accountId?: string }>();

  return {
    /** The token within the code, "vey://login/" and the token. */
    begin(): string {
      const qrToken = randomUUID();
      waiting.set(qrToken, { until: now() + LIFE });
      return qrToken;
    },
    approvedBy: (qrToken: string) => waiting.get(qrToken)?.accountId,

    addRoutes(api: Api): void {
      api.post('/auth/qrLogin/confirm', async request => {
        const { qrToken } = await bodyOf(request);
        const desktop = waiting.get(asText(qrToken) ?? '');
        if (!desktop || desktop.accountId || desktop.until <= now()) {
          throw new Refusal('000231', '二维码已失效，请在桌面端刷新');
        }
        desktop.accountId = request.var.account.id;
        return success();
      });
    },
  };
}
