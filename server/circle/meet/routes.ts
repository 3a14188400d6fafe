/** Whoever asks to meet somebody is paired with one who waits already, or waits for the next. */
import { MsgTypeCode } from '../../../src/core/messages/kinds';
import { TypeuEnum } from '../../../src/im/connection/protocol';
import { meetProfilesOf } from '../../accounts/meetProfiles';
import type { Api, Context } from '../../context';
import { ApplicationStatus, friendshipsOf } from '../../friends/friendships';
import { isClosed, showPerson } from '../../people/people';
import { dailyAllowance } from '../../records/allowance';
import { collection } from '../../records/collection';
import { Refusal, success } from '../../replies';

export const DAILY_MATCHES = 10;

/** A person's latest request. */
interface Request {
  /** The person's. */
  id: string;
  matchId: string;
  /** Missing while they wait. */
  peer?: string;
}

export function addMeetRoutes(api: Api, context: Context): void {
  const { accounts, changes, database, im, nextId } = context;
  const friendships = friendshipsOf(context);
  const requests = collection<Request>(database, 'meet_requests');
  const matches = dailyAllowance(context, 'meet_matches', DAILY_MATCHES);

  function mayMeet(userId: string, other: string): boolean {
    const account = accounts.byId(other);
    if (other === userId || !account || isClosed(account)) return false;
    return !friendships.hasBlocked(userId, other) && !friendships.hasBlocked(other, userId);
  }

  function rematch(userId: string): Request {
    if (!meetProfilesOf(context).get(userId)) throw new Refusal('000104', '请先设置性别和生日');
    if (matches.left(userId) === 0) throw new Refusal('000106', '今日奇遇已达上限');
    const waiting = requests.find(({ id, peer }) => !peer && mayMeet(userId, id));
    // A friend is met only when no stranger waits.
    const other = waiting.find(({ id }) => !friendships.areFriends(userId, id)) ?? waiting[0];
    if (other) {
      requests.put({ ...other, peer: userId });
      matches.use(userId);
      matches.use(other.id);
      if (!friendships.areFriends(userId, other.id)) befriend(userId, other.id);
    }
    return requests.put({ id: userId, matchId: nextId(), peer: other?.id });
  }

  /** The one who waited may have left the screen, and learns of it from the conversation. */
  function befriend(userId: string, other: string): void {
    friendships.befriend(userId, other);
    const status = ApplicationStatus.accepted;
    im.send([userId], TypeuEnum.FRIEND_HANDLE, { userId: other, status });
    im.send([other], TypeuEnum.FRIEND_HANDLE, { userId, status });
    const content = '你们通过奇遇成为了好友，打个招呼吧';
    im.post({ from: userId, to: { friendId: other }, kind: MsgTypeCode.action, content });
  }

  function show({ matchId, peer }: Request) {
    if (!peer) return { status: 'waiting', matchId };
    const { nickname, avatar } = showPerson(accounts, peer);
    return { status: 'matched', matchId, user: { username: peer, nickname, avatar } };
  }

  api.on('POST', ['/meet/rematch', '/meet/startMatch'], request =>
    success(show(changes.run(() => rematch(request.var.account.id)))),
  );

  // Always of the caller's own latest request, whichever id they name.
  api.get('/meet/getMatchStatus', request => {
    const latest = requests.get(request.var.account.id);
    return success(latest ? show(latest) : { status: 'none' });
  });
}
