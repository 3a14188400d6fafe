import { http } from '../../auth/http/http';
import { asFields, asText } from '../../core/read';

export interface MeetPeer {
  userId: string;
  nickname?: string;
  avatar?: string;
}

export type MeetMatch =
  { status: 'waiting'; matchId: string } | { status: 'matched'; peer: MeetPeer };

export const MeetRefusal = {
  noProfile: '000104',
  profileIsSet: '000105',
  dailyLimit: '000106',
} as const;

/** Null is a reply that says nothing new. */
export const meetApi = {
  rematch: async () => readMatch(await http.post('/meet/rematch')),
  getMatchStatus: async (matchId?: string) =>
    readMatch(await http.get('/meet/getMatchStatus', { params: { matchId } })),
  startMatch: () => http.post('/meet/startMatch'),
};

function readMatch(value: unknown): MeetMatch | null {
  const { status, ...reply } = asFields(value);
  const matchId = asText(reply.matchId);
  if (status === 'waiting' && matchId) return { status, matchId };
  const user = asFields(reply.user);
  const userId = asText(user.username);
  if (status !== 'matched' || !userId) return null;
  return { status, peer: { userId, nickname: asText(user.nickname), avatar: asText(user.avatar) } };
}
