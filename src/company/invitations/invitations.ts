/** The cards that invite friends. One that fails doesn't hold up the others. */
import { useAuthStore } from '../../auth/authStore';
import { ownUserId } from '../../auth/ownUser';
import { explain } from '../../core/errors';
import { logWarn } from '../../core/log';
import { CustomMsgType, type MessageExtra } from '../../core/messages/kinds';
import { sendMessage } from '../../im/messages/sendMessage';
import { companyApi } from '../companyApi';

export interface Outcome {
  sent: number;
  /** One for each friend who got nothing. */
  failures: unknown[];
}

/** Doesn't wait for the cards to arrive: one that fails says so in its conversation. */
export async function inviteToCompany(
  company: { id: string; name: string },
  userIds: readonly string[],
): Promise<Outcome> {
  const inviterVeyUserId = ownUserId();
  const content = `邀请你加入 ${company.name}`;
  const failures: unknown[] = [];
  for (const userId of userIds) {
    try {
      const { invitationUrl: url } = await companyApi.createInvitation({
        inviterVeyUserId,
        inviteeVeyUserId: userId,
        companyId: company.id,
      });
      if (ownUserId() !== inviterVeyUserId) throw new Error('the inviter has signed out');
      sendCard(userId, content, {
        customType: CustomMsgType.INVITE_CARD,
        title: '企业邀请',
        content: `${ownName()} ${content}`,
        ...(url && { link: { text: '查看详情', url } }),
      }).catch(error => logWarn('[InviteToCompany] card not sent', error));
    } catch (error) {
      logWarn('[InviteToCompany] invitation failed', error);
      failures.push(error);
    }
  }
  return { sent: userIds.length - failures.length, failures };
}

/** Waits for the server to take each card. All are in the outbox at once, should the app end first. */
export async function inviteAsCustomers(
  tenant: { id: string; companyName: string },
  userIds: readonly string[],
): Promise<Outcome> {
  const extra = {
    customType: CustomMsgType.CUSTOMER_INVITE_CARD,
    inviterId: ownUserId(),
    inviterNickname: ownName(),
    inviterAvatar: useAuthStore.getState().user?.avatar || undefined,
    companyName: tenant.companyName,
    orgId: tenant.id,
  };
  const results = await Promise.allSettled(
    userIds.map(async userId => sendCard(userId, '邀请您成为客户', extra)),
  );
  const failures = results.flatMap(result => (result.status === 'rejected' ? [result.reason] : []));
  for (const error of failures) logWarn('[SendCustomerInvite] card not sent', error);
  return { sent: userIds.length - failures.length, failures };
}

/** How many failed, and below it the server's reasons. */
export function describeFailures(failures: readonly unknown[]): string {
  const reasons = new Set(failures.map(error => explain(error, '')).filter(Boolean));
  return [`${failures.length} 位好友邀请发送失败`, ...reasons].join('\n');
}

const sendCard = (userId: string, content: string, extra: MessageExtra) =>
  sendMessage({ id: userId, isGroup: false }, { type: 'custom', content, extra }).accepted;

function ownName(): string {
  const { user } = useAuthStore.getState();
  return user?.nickname || user?.name || '';
}
