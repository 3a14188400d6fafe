/** A message that carries somebody's identity: whoever gets it can open their profile. */
import { ownUserId } from '../../auth/ownUser';
import { RefusedError } from '../../core/errors';
import { extractPureUserId } from '../../core/ids';
import { CustomMsgType } from '../../core/messages/kinds';
import type { Peer } from '../../im/messages/peer';
import { sendMessage } from '../../im/messages/sendMessage';

/** In the order in which they travel. `userId` is the profile's id, `username` the one of chats. */
const FIELDS = ['userId', 'username', 'nickname', 'avatar', 'account'] as const;

export type PersonalCard = Partial<Record<(typeof FIELDS)[number], string>>;

/** Resolves when the server has it. Under the fingerprint of an earlier attempt it arrives once. */
export const sendPersonalCard = (friendId: string, card: PersonalCard, fingerprint?: string) =>
  send({ id: extractPureUserId(friendId), isGroup: false }, card, fingerprint);

export const sendPersonalCardToGroup = (
  groupId: string,
  card: PersonalCard,
  fingerprint?: string,
) => send({ id: extractPureUserId(groupId), isGroup: true }, card, fingerprint);

async function send(peer: Peer, card: PersonalCard, fingerprint?: string): Promise<void> {
  const fromUserId = ownUserId();
  if (!fromUserId) throw new RefusedError('登录状态异常，无法发送名片');
  if (!peer.id) {
    throw new RefusedError(peer.isGroup ? '群聊无效，无法发送名片' : '收件人无效，无法发送名片');
  }
  const known = Object.fromEntries(
    FIELDS.filter(name => card[name]).map(name => [name, card[name]]),
  );
  const extra = { customType: CustomMsgType.PERSONAL_CARD, ...known, fromUserId };
  const content = card.nickname || card.username || '';
  await sendMessage(peer, { type: 'custom', content, extra, fingerprint }).accepted;
}
