import { useEffect, useMemo, useState } from 'react';
import { StorageUtils } from '../../core/device/keyValue';
import { HOUR } from '../../core/time/durations';
import { atTime } from '../../platform/system/atTime';
import type { DisplayMessage } from '../displayMessage';
import { resolveRiskWarning } from './riskWarning';

/** So long a warned message counts as recent. */
const RISK_HIT_RECENCY = HOUR;
const BANNER_DURATION = 12 * HOUR;

/**
 * Whether the conversation shows `AntiFraudBanner`: for twelve hours from its first recent warning
 * on, and never again on this device. `messages` are in order, the newest last.
 */
export function useAntiFraudBanner(
  conversationId: string,
  messages: readonly DisplayMessage[],
): boolean {
  const hasHit = useMemo(() => hasRecentRisk(messages, Date.now()), [messages]);
  const [banner, setBanner] = useState({ conversationId, isShown: false });

  useEffect(() => {
    let isCurrent = true;
    let cancelEnd = () => {};
    const firstHit = hasHit ? recordRiskHit(conversationId) : getFirstRiskHitAt(conversationId);
    void firstHit.then(at => {
      if (!isCurrent || at === null) return;
      const end = at + BANNER_DURATION;
      setBanner({ conversationId, isShown: Date.now() < end });
      cancelEnd = atTime(end, () => setBanner({ conversationId, isShown: false }));
    });
    return () => {
      isCurrent = false;
      cancelEnd();
    };
  }, [conversationId, hasHit]);

  return banner.isShown && banner.conversationId === conversationId;
}

function hasRecentRisk(messages: readonly DisplayMessage[], now: number): boolean {
  for (let at = messages.length - 1; at >= 0; at -= 1) {
    const message = messages[at];
    if (!message || now - message.timestamp > RISK_HIT_RECENCY) return false;
    if (resolveRiskWarning(message)) return true;
  }
  return false;
}

const keyOf = (conversationId: string) => `antiFraudBanner:firstHit:${conversationId}`;

/** Null when there was none. */
async function getFirstRiskHitAt(conversationId: string): Promise<number | null> {
  const time = Number(await StorageUtils.getString(keyOf(conversationId)));
  return Number.isFinite(time) && time > 0 ? time : null;
}

/** Only the first hit of a conversation is kept. Resolves to its time. */
async function recordRiskHit(conversationId: string, at = Date.now()): Promise<number> {
  const first = await getFirstRiskHitAt(conversationId);
  if (first !== null) return first;
  await StorageUtils.setString(keyOf(conversationId), String(at));
  return at;
}
