/**
 * People who enter the same four digits at the same time become a group. The service knows nobody's
 * place, so "nearby" means "meanwhile". A restart forgets who waits: their phones time out.
 */
import { asText } from '../../src/core/read';
import { MINUTE } from '../../src/core/time/durations';
import { limitGuesses } from '../accounts/guesses';
import type { Api, Context } from '../context';
import { friendshipsOf } from '../friends/friendships';
import { findPerson } from '../people/people';
import { bodyOf, Refusal, success } from '../replies';
import { groupsOf } from './groups';
import { membershipOf } from './membership';

/** Milliseconds without a newcomer after which those who have gathered are all. */
const QUIET = 5_000;
/** Phones ask every two seconds: one that has been silent for so long has gone. */
const GONE = 10_000;
/** The group stays open behind its code for whoever was slower than the rest. */
const OPEN_FOR = 5 * MINUTE;
/** Nobody waits behind many codes at once, or tries one after the other, to slip into some group. */
const MOST_MATCHES = 3;
const CODES_AT_MOST = { tries: 20, within: 10 * MINUTE, refusal: '操作过于频繁，请稍后再试' };

interface Match {
  userId: string;
  code: string;
  joinedAt: number;
  askedAt: number;
  groupId?: string;
}

export function addFaceToFaceRoutes(api: Api, context: Context): void {
  const { accounts, changes, now } = context;
  const membership = membershipOf(context);
  const groups = groupsOf(context);
  const codes = limitGuesses(context.database, now, { secret: 'faceToFace', ...CODES_AT_MOST });
  const matches = new Map<string, Match>();
  const open = new Map<string, { groupId: string; until: number }>();

  function waiting(fits: (match: Match) => boolean): Match[] {
    for (const [id, { askedAt }] of matches) if (now() - askedAt > GONE) matches.delete(id);
    return [...matches.values()].filter(match => !match.groupId && fits(match));
  }

  /** Whoever came first owns it. */
  function found([owner = '', ...members]: readonly string[]): string {
    const name = membership.names([owner, ...members.slice(0, 2)]);
    const line = `${membership.names([owner, ...members])}通过面对面建群加入了群聊`;
    return changes.run(() => membership.found({ name, owner, members, line }));
  }

  /** Whoever knows the code comes in as by the group's own: not where one is blocked or was removed. */
  function admitLate(match: Match): void {
    for (const [code, { until }] of open) if (now() >= until) open.delete(code);
    const { groupId } = open.get(match.code) ?? {};
    if (!groupId || !groups.exists(groupId)) return;
    const group = groups.find(groupId);
    if (friendshipsOf(context).hasBlocked(group.owner, match.userId)) return;
    groups.noteCodeHolder(groupId, match.userId);
    if (!groups.mayWalkIn(group, match.userId)) return;
    changes.run(() => membership.admit(group, [match.userId]));
    match.groupId = groupId;
  }

  function statusOf(match: Match) {
    match.askedAt = now();
    if (!match.groupId) admitLate(match);
    if (match.groupId) return { status: 'created', groupId: BigInt(match.groupId) };
    const gathered = waiting(({ code }) => code === match.code);
    const userIds = [...new Set(gathered.map(({ userId }) => userId))];
    if (userIds.length < 2) return { status: 'waiting' };
    if (gathered.every(({ joinedAt }) => now() - joinedAt >= QUIET)) {
      const groupId = found(userIds);
      for (const one of gathered) one.groupId = groupId;
      open.set(match.code, { groupId, until: now() + OPEN_FOR });
      return { status: 'created', groupId: BigInt(groupId) };
    }
    const users = userIds
      .filter(userId => userId !== match.userId)
      .map(userId => {
        const person = findPerson(accounts, userId);
        return { userId, nickname: person?.nickname, avatar: person?.avatar };
      });
    return { status: 'matched', users };
  }

  api.post('/group/faceToFace/join', async request => {
    const code = asText((await bodyOf(request)).code) ?? '';
    const userId = request.var.account.id;
    if (!/^\d{4}$/.test(code)) throw new Refusal('000400', '请输入 4 位数字码');
    if (waiting(match => match.userId === userId).length >= MOST_MATCHES) {
      throw new Refusal('000429', '操作过于频繁，请稍后再试');
    }
    codes.count(userId);
    const matchId = crypto.randomUUID();
    matches.set(matchId, { userId, code, joinedAt: now(), askedAt: now() });
    return success({ matchId });
  });

  api.get('/group/faceToFace/status', request => {
    const match = matches.get(request.req.query('matchId') ?? '');
    if (match?.userId !== request.var.account.id) throw new Refusal('000404', '匹配已结束');
    return success(statusOf(match));
  });

  api.post('/group/faceToFace/cancel', async request => {
    const matchId = asText((await bodyOf(request)).matchId) ?? '';
    if (matches.get(matchId)?.userId === request.var.account.id) matches.delete(matchId);
    return success();
  });
}
