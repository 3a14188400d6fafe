/** One attempt to meet others behind four digits: it joins, asks, and gives up. */
import { groupApi, type MatchedUser } from '../../im/groups/groupApi';

/** Milliseconds. */
const ASK_EVERY = 2_000;
const PATIENCE = 120_000;

export type MatchEvent =
  | { kind: 'waiting'; users: readonly MatchedUser[] }
  | { kind: 'created'; groupId: string }
  | { kind: 'failed' | 'timedOut' };

/** Returns what ends the attempt: nothing is told afterwards, and the server holds no match of it. */
export function startMatching(code: string, tell: (event: MatchEvent) => void): () => void {
  let isOver = false;
  let matchId: string | undefined;
  let asking: ReturnType<typeof setInterval> | undefined;
  let patience: ReturnType<typeof setTimeout> | undefined;

  function end(): void {
    isOver = true;
    clearInterval(asking);
    clearTimeout(patience);
    // The server forgets a silent phone by itself.
    if (matchId) groupApi.faceToFaceCancel(matchId).catch(() => {});
    matchId = undefined;
  }

  function finish(event: MatchEvent): void {
    if (isOver) return;
    end();
    tell(event);
  }

  async function ask(id: string): Promise<void> {
    // The next one may get through.
    const answer = await groupApi.faceToFaceStatus(id).catch(() => undefined);
    if (!answer || isOver) return;
    if (answer.status !== 'created')
      return tell({ kind: 'waiting', users: answer.status === 'matched' ? answer.users : [] });
    matchId = undefined;
    finish({ kind: 'created', groupId: answer.groupId });
  }

  groupApi.faceToFaceJoin(code).then(
    match => {
      matchId = match.matchId;
      if (isOver) return end();
      asking = setInterval(() => ask(match.matchId), ASK_EVERY);
      patience = setTimeout(() => finish({ kind: 'timedOut' }), PATIENCE);
      tell({ kind: 'waiting', users: [] });
    },
    () => finish({ kind: 'failed' }),
  );
  return end;
}
