/**
 * The card that brings an invitation. It stands in the chat without a sender, as if the service
 * spoke, so a phone only says whom it invites: the words are the service's own.
 */
import { parseOrNothing } from '../../src/core/json';
import { CustomMsgType, MsgTypeCode } from '../../src/core/messages/kinds';
import { asFields, asNumber, asText } from '../../src/core/read';
import { companiesOf } from '../accounts/companies';
import type { Context, OutgoingMessage } from '../context';
import { shared } from '../feature';
import { nameOf } from '../people/people';
import { collection } from '../records/collection';

export interface Invitation {
  id: string;
  tenantId: number;
  inviterId: string;
  inviteeId: string;
  expiresAt: number;
  /** Made when the invitee first opens the card. */
  token?: string;
  answer?: 'accept' | 'reject';
}

export const invitationsOf = shared(({ database }) =>
  collection<Invitation>(database, 'company_invitations', { owner: 'inviterId' }),
);

export const addressOf = ({ address }: Context, { id }: Invitation) =>
  `${address}/pages/invitation/${id}`;

/** The message as it may be sent; undefined unless it brings an invitation of its sender to its receiver. */
export function invitationCard(
  context: Context,
  message: OutgoingMessage,
): OutgoingMessage | undefined {
  const { from, to, kind, ext } = message;
  const extra = asFields(typeof ext === 'string' ? parseOrNothing(ext) : ext);
  if (kind !== MsgTypeCode.custom || asNumber(extra.customType) !== CustomMsgType.INVITE_CARD) {
    return undefined;
  }
  const id = asText(asFields(extra.link).url)?.split('/').at(-1) ?? '';
  const invitation = invitationsOf(context).get(id);
  const isOwn = invitation?.inviterId === from;
  if (!isOwn || !('friendId' in to) || to.friendId !== invitation.inviteeId) return undefined;
  const content = `邀请你加入 ${companiesOf(context).byTenant(invitation.tenantId)?.name}`;
  return {
    ...message,
    content,
    ext: {
      customType: CustomMsgType.INVITE_CARD,
      title: '企业邀请',
      content: `${nameOf(context.accounts, from)} ${content}`,
      link: { text: '查看详情', url: addressOf(context, invitation) },
    },
  };
}
