/** A member's own customers, and the ways to become one. */
import { asText, asTexts } from '../../src/core/read';
import { companiesOf } from '../accounts/companies';
import type { Api, Context } from '../context';
import { friendshipsOf } from '../friends/friendships';
import { pageOf } from '../records/paging';
import { bodyOf, Refusal, success } from '../replies';
import { customersOf } from './customers';

/**
 * Registers the endpoints a member uses to list customers and show a QR code, and those another
 * account uses to look that code up or answer an invitation. The routes read the request and shape
 * the reply. The customer links themselves are kept by friendships, and the shared customers
 * object decides who may become one. The acting account is taken from the request's session
 * variables, while an inviter's id comes from the body and is checked against friendship first.
 */
export function addCustomerRoutes(api: Api, context: Context): void {
  const { accounts, changes } = context;
  const companies = companiesOf(context);
  const friendships = friendshipsOf(context);
  const customers = customersOf(context);

  api.post('/friend/getCustomerPage', async request => {
    const body = await bodyOf(request);
    const ownerId = request.var.account.id;
    const wanted = asText(body.tenantId);
    // The check runs only when a tenant is named, and before any customer is read.
    if (wanted) companies.require(ownerId, wanted);
    // Filtering comes before paging, so total counts the matches in this tenant rather than the
    // rows of one page.
    const own = friendships.customers({ ownerId }).filter(({ tenantId }) => tenantId === wanted);
    const { data, total } = pageOf(own, body);
    return success({
      total,
      data: data.map(({ userId, status, tenantId }) => ({
        friendId: userId,
        nickname: accounts.byId(userId)?.nickname,
        avatar: accounts.byId(userId)?.avatar,
        customerStatus: status,
        tenantId,
        companyName: companies.byTenant(tenantId)?.name,
      })),
    });
  });

  api.get('/friend/getCustomerQrcode', request => {
    const { id, nickname, avatar } = request.var.account;
    const { company } = companies.require(id, request.req.query('orgId'));
    // codeOf returns the stored code for this owner and tenant if there is one, so asking again
    // shows the same QR code. Codes hold the tenant as text and compare it strictly, hence String.
    return success({
      qrcode: `vey://customer/${customers.codeOf(id, String(company.tenantId))}`,
      userNickname: nickname,
      userAvatar: avatar,
      companyName: company.name,
    });
  });

  api.get('/friend/getUserByCustomerHashId', request => {
    // An unknown code, or one whose owner no longer works there, yields undefined and so a
    // successful reply without details.
    const code = customers.byCode(request.req.query('hashid') ?? '');
    return success(
      code && {
        username: code.ownerId,
        nickname: accounts.byId(code.ownerId)?.nickname,
        companyName: companies.byTenant(code.tenantId)?.name,
        orgId: code.tenantId,
        isFriend: friendships.areFriends(request.var.account.id, code.ownerId),
      },
    );
  });

  api.post('/friend/acceptCustomerInvite', async request => {
    const { inviterId, orgId } = asTexts(await bodyOf(request), 'inviterId', 'orgId');
    const userId = request.var.account.id;
    // Strangers need the code: otherwise anybody could make themselves anybody's contact.
    if (inviterId !== userId && !friendships.areFriends(inviterId, userId)) {
      throw new Refusal('000404', '对方不是你的好友');
    }
    // add returns false for somebody who is already a customer there, so a repeated yes announces
    // nothing.
    changes.run(() => {
      if (customers.add(inviterId, userId, orgId)) customers.announce(inviterId, userId);
    });
    return success();
  });

  /** An invitation is only a card in a conversation, and can be answered again after a yes. */
  api.post('/friend/rejectCustomerInvite', async request => {
    const { inviterId, orgId } = asTexts(await bodyOf(request), 'inviterId', 'orgId');
    // Nothing is stored for a no. It is refused only for the same tenant: a customer under '5'
    // cannot decline '5' but can decline '7'.
    if (customers.tenantOf(inviterId, request.var.account.id) === orgId) {
      throw new Refusal('000409', '你已是对方的客户');
    }
    return success();
  });
}
