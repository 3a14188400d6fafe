import { useEffect, useState } from 'react';
import { CloudApiError } from '../../auth/http/http';
import { explain } from '../../core/errors';
import { type MeetMatch, MeetRefusal, meetApi } from './meetApi';
import { loadMeetProfile } from './meetProfile';
import { recordFriend } from './recordFriend';

export type Phase =
  | { status: 'loading' | 'form' | 'limit' }
  /** Looks like waiting, but the server has not been asked yet. */
  | { status: 'starting' }
  | { status: 'failed'; reason: string }
  | MeetMatch;

const REMATCH_DELAY = 3000;
const POLL_INTERVAL = 5000;

/** Each phase has its own work, which ends with it: a late reply changes nothing. */
export function useMeet() {
  const [phase, setPhase] = useState<Phase>({ status: 'loading' });
  const { status } = phase;
  const matchId = phase.status === 'waiting' ? phase.matchId : undefined;

  useEffect(() => {
    let isCurrent = true;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const enter = (next: Phase | null) => {
      if (!isCurrent || !next) return;
      if (next.status === 'matched') void recordFriend(next.peer);
      setPhase(next);
    };
    const poll = async () => {
      timer = setTimeout(poll, POLL_INTERVAL);
      enter(await meetApi.getMatchStatus(matchId).catch(() => null));
    };

    if (status === 'loading') void open().then(enter);
    if (status === 'starting') timer = setTimeout(() => rematch().then(enter), REMATCH_DELAY);
    if (status === 'waiting') timer = setTimeout(poll, POLL_INTERVAL);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [status, matchId]);

  return { phase, start: () => setPhase({ status: 'starting' }) };
}

async function open(): Promise<Phase> {
  const profile = await loadMeetProfile().catch(() => undefined);
  return { status: profile ? 'starting' : 'form' };
}

async function rematch(): Promise<Phase> {
  try {
    return (await meetApi.rematch()) ?? { status: 'failed', reason: '请稍后重试' };
  } catch (error) {
    const code = error instanceof CloudApiError && error.code;
    if (code === MeetRefusal.noProfile) return { status: 'form' };
    if (code === MeetRefusal.dailyLimit) return { status: 'limit' };
    return { status: 'failed', reason: explain(error, '网络异常，请稍后重试') };
  }
}
