/**
 * Invitations into a company. The address of one travels in a card, so the inviter knows it too:
 * answering takes a token as well, which only the invitee's phone is given.
 */
import { randomBytes } from 'node:crypto';
import type { Context as Request } from 'hono';
import { html } from 'hono/html';
import { asTexts } from '../../src/core/read';
import { DAY } from '../../src/core/time/durations';
import { companiesOf } from '../accounts/companies';
import type { Account, Context } from '../context';
import type { Feature } from '../feature';
import { friendshipsOf } from '../friends/friendships';
import { page } from '../pages';
import { nameOf } from '../people/people';
import { bodyOf, formOf, Refusal, saasSuccess, success } from '../replies';
import { addressOf, type Invitation, invitationsOf } from './invitationCard';

/**
 * Carries an invitation from creation to answer. The inviter creates a record and gets its
 * address; the invitee's app trades that address for a token, then opens the page with its user id
 * and the token in the query. The page and the posted answer both identify the viewer through find
 * and derive the state through stateOf, so what is shown and what is accepted follow the same
 * rules. Invitations live in the collection shared with the card code, and accepting one also
 * closes its open siblings before the membership is made.
 */
const LIFE = 7 * DAY;
/**
 * 18 random bytes become 24 base64url characters without padding, so the result fits in a path or
 * a query unescaped. It serves for both ids and tokens.
 */
const newSecret = () => randomBytes(18).toString('base64url');

interface Viewer {
  /** The address says that it is the invitee who looks; anybody can write that. */
  isNamed: boolean;
  /**
   * True only when the named id and the token both match; this alone brings the buttons and lets
   * an answer count.
   */
  isInvitee: boolean;
}

export function invitations(context: Context): Feature {
  const { accounts, changes, now } = context;
  const companies = companiesOf(context);
  const all = invitationsOf(context);

  const { worksThere } = companies;

  /** What the one who looks is told; only an open invitation can be answered. */
  function stateOf({ tenantId, inviterId, inviteeId, expiresAt, answer }: Invitation) {
    // Membership is tested first, so an accepted invitation reads as joined while the invitee
    // works there and as void after they leave.
    if (worksThere(tenantId, inviteeId)) return 'joined';
    if (answer === 'reject') return 'rejected';
    // One that was used is no way back for somebody who has left.
    return answer || expiresAt <= now() || !worksThere(tenantId, inviterId) ? 'void' : 'open';
  }

  function find(request: Request) {
    const invitation = all.get(request.req.param('id') ?? '');
    const { veyUserId, inviteToken } = request.req.query();
    const isNamed = veyUserId === invitation?.inviteeId;
    // The undefined test matters before a token exists: without it, a missing query value would
    // equal the missing stored one and count as proof.
    const isProven = inviteToken !== undefined && inviteToken === invitation?.token;
    return { invitation, isInvitee: isNamed && isProven, isNamed };
  }

  /** Accepts all that invite them there: another one would be a way back once they have left. */
  function join({ tenantId, inviteeId }: Invitation, invitee: Account): void {
    // The accepted invitation was stored with its answer just before, so this finds only the
    // remaining unanswered ones, expired ones included.
    const others = all.find(
      other => other.tenantId === tenantId && other.inviteeId === inviteeId && !other.answer,
      inviteeId,
    );
    for (const other of others) all.put({ ...other, answer: 'accept' });
    companies.join(tenantId, invitee);
  }

  function show(invitation: Invitation, { isInvitee, isNamed }: Viewer) {
    const state = stateOf(invitation);
    const company = companies.byTenant(invitation.tenantId)?.name;
    const inviter = nameOf(accounts, invitation.inviterId);
    const invitee = isInvitee ? '你' : ` ${nameOf(accounts, invitation.inviteeId)} `;
    const waiting = isNamed ? '未能确认你的身份，请返回后重新打开邀请。' : '正在等待对方答复。';
    // All four sentences are built and the state picks one, so a new state in stateOf needs an
    // entry here.
    const said = {
      open: isInvitee ? '加入后可以使用该企业的应用、审批和云文档。' : waiting,
      joined: `${invitee}已加入该企业。`,
      rejected: `${invitee}已拒绝该邀请。`,
      void: '该邀请已失效。',
    }[state];
    // The html tag escapes the names put into it and prints nothing for false, which drops the
    // buttons. The form has no action, so it posts to the current address and keeps the id and
    // token in the query.
    return html`<h1>${company}</h1>
      <p>${inviter} 邀请${invitee}加入</p>
      <form class="card" method="post">
        <p role="status">${said}</p>
        ${
          isInvitee &&
          state === 'open' &&
          html`<div class="buttons">
            <button name="answer" value="reject">拒绝</button>
            <button name="answer" value="accept" type="submit">接受邀请</button>
          </div>`
        }
        ${isInvitee && state === 'joined' && html`<button type="button" data-open="Company">切换企业</button>`}
      </form>`;
  }

  return {
    // Not on the company interface: who is invited may not be in any company yet.
    api(api) {
      api.post('/organization/getInvitationToken', async request => {
        const { invitationUrl } = asTexts(await bodyOf(request), 'invitationUrl');
        // The id is the last path segment: '/pages/invitation/abc' gives 'abc'.
        const invitation = all.get(invitationUrl.split('/').at(-1) ?? '');
        // An unknown invitation and somebody else's get the same empty success, so the reply does
        // not tell them apart.
        if (invitation?.inviteeId !== request.var.account.id) return success();
        // The stored fields are spread last, so an existing token wins over the new one and a page
        // opened earlier keeps working.
        return success(all.put({ token: newSecret(), ...invitation }).token);
      });
    },

    saasApi(api) {
      api.post('/vey/invitation/create', async request => {
        const inviterId = request.var.account.id;
        const body = await bodyOf(request);
        const asked = asTexts(body, 'inviterVeyUserId', 'inviteeVeyUserId', 'companyId');
        const inviteeId = asked.inviteeVeyUserId;
        if (asked.inviterVeyUserId !== inviterId) throw new Refusal('403', '只能以自己的名义邀请');
        const { company } = companies.require(
          inviterId,
          companies.tenantOf(inviterId, asked.companyId),
        );
        const { tenantId } = company;
        if (!accounts.byId(inviteeId)) throw new Refusal('404', '用户不存在');
        if (worksThere(tenantId, inviteeId)) throw new Refusal('409', '对方已是该企业的成员');
        friendshipsOf(context).refuseWhoIsBlocked(inviterId, [inviteeId]);
        const expiresAt = now() + LIFE;
        const invitation = all.put({ id: newSecret(), tenantId, inviterId, inviteeId, expiresAt });
        return saasSuccess({ invitationUrl: addressOf(context, invitation) });
      });
    },

    pages(site) {
      site.get('/pages/invitation/:id', async request => {
        const { invitation, ...viewer } = find(request);
        const content = invitation ? await show(invitation, viewer) : '<h1>该邀请不存在</h1>';
        // The page depends on the token and on a state that changes, so a cached copy could offer
        // buttons for a closed invitation.
        request.header('Cache-Control', 'no-store');
        return request.html(page('企业邀请', content), invitation ? 200 : 404);
      });

      site.post('/pages/invitation/:id', async request => {
        const { answer } = await formOf(request);
        const { invitation, isInvitee } = find(request);
        const invitee = invitation && isInvitee && accounts.byId(invitation.inviteeId);
        const isAnswer = answer === 'accept' || answer === 'reject';
        // The state is worked out again because the page may have been open for days. An answer
        // that fails a test changes nothing, and the redirect then shows the current state.
        if (invitee && isAnswer && stateOf(invitation) === 'open') {
          changes.run(() => {
            all.put({ ...invitation, answer });
            if (answer === 'accept') join(invitation, invitee);
          });
        }
        // Status 303 makes the browser fetch the same address with GET, so reloading does not post
        // the answer again.
        return request.redirect(request.req.url, 303);
      });
    },
  };
}
