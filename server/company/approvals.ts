/** Members ask for leave or money on one web page; administrators answer on another. */
import { randomBytes } from 'node:crypto';
import { CustomMsgType, MsgTypeCode } from '../../src/core/messages/kinds';
import { asText, asTexts } from '../../src/core/read';
import { beijingTime } from '../../src/core/time/beijingTime';
import { HOUR, MINUTE } from '../../src/core/time/durations';
import { companiesOf } from '../accounts/companies';
import type { Company, Context, SaasApi } from '../context';
import type { Feature } from '../feature';
import { nameOf } from '../people/people';
import { collection } from '../records/collection';
import { bearerToken, bodyOf, Refusal, saasRefused, saasSuccess } from '../replies';

const Status = { pending: 0, approved: 1, rejected: 2 };
/** By status: what the chat list says after the title. */
const OUTCOMES = ['', '已通过', '已驳回'];
const KINDS = ['请假', '报销', '出差', '用章'];
const LONGEST_REASON = 500;
/** Of one person's, for those who answer. */
const MOST_PENDING = 100;
const CODE_LIFE = MINUTE;

interface Approval {
  id: string;
  tenantId: number;
  applicantId: string;
  kind: string;
  reason: string;
  status: number;
  createdAt: number;
}

export const approvalsOf = ({ database }: Context) =>
  collection<Approval>(database, 'approvals', { owner: 'applicantId' });

export function approvals(context: Context): Feature {
  const { accounts, changes, now, nextId } = context;
  const companies = companiesOf(context);
  const all = approvalsOf(context);
  /** For links that must carry no token: the page hands one in, once, and gets the token. */
  const codes = new Map<string, { saasToken: string; tenantId: number; expiresAt: number }>();

  const adminsOf = (tenantId: number) =>
    companies
      .members(tenantId)
      .filter(({ role, hasResigned }) => role !== 'member' && !hasResigned)
      .map(({ userId }) => userId);

  /** Nobody answers their own, unless there is nobody else. */
  const approversOf = ({ tenantId, applicantId }: Approval, admins = adminsOf(tenantId)) =>
    admins.length > 1 ? admins.filter(id => id !== applicantId) : admins;

  const shown = ({ id, kind, reason, status, applicantId, createdAt }: Approval) => ({
    approvalId: id,
    title: `${kind}申请`,
    reason,
    status,
    applicant: nameOf(accounts, applicantId),
    applyTime: beijingTime(createdAt).slice(0, -':00'.length),
  });

  function storeAndTell(approval: Approval, userIds: string[], company: Company) {
    const url = `${context.address}/pages/index/workFlow`;
    const ext = {
      ...shown(approval),
      customType: CustomMsgType.APPROVAL_CARD,
      companyName: company.name,
      tenantId: String(company.tenantId),
      urls: ['mobile', 'fallback'].map(terminal => ({ terminal, url })),
    };
    const content = `${ext.title}${OUTCOMES[approval.status]}`;
    const card = { from: 'bot_message', kind: MsgTypeCode.custom, content, ext };
    changes.run(() => {
      all.put(approval);
      for (const friendId of userIds) context.im.post({ ...card, to: { friendId } });
    });
  }

  function saasApi(api: SaasApi): void {
    api.get('/approval/overview', request => {
      const { account, company } = request.var;
      const { tenantId } = company;
      const ofCompany = all
        .find(approval => approval.tenantId === tenantId, `"tenantId":${tenantId}`)
        .reverse();
      const admins = adminsOf(tenantId);
      return saasSuccess({
        userName: account.nickname,
        companyName: company.name,
        kinds: KINDS,
        own: ofCompany.filter(({ applicantId }) => applicantId === account.id).map(shown),
        waiting: ofCompany
          .filter(
            it => it.status === Status.pending && approversOf(it, admins).includes(account.id),
          )
          .map(shown),
      });
    });

    api.post('/approval/apply', async request => {
      const { account, company } = request.var;
      const { kind, reason } = asTexts(await bodyOf(request), 'kind', 'reason');
      if (!KINDS.includes(kind)) throw new Refusal('400', '请选择申请类型');
      if (!reason.trim() || reason.length > LONGEST_REASON) throw new Refusal('400', '请填写事由');
      const pending = all.of(account.id).filter(({ status }) => status === Status.pending);
      if (pending.length >= MOST_PENDING)
        throw new Refusal('429', '待审批的申请过多，请稍后再提交');
      const approval = {
        id: nextId(),
        tenantId: company.tenantId,
        applicantId: account.id,
        kind,
        reason: reason.trim(),
        status: Status.pending,
        createdAt: now(),
      };
      storeAndTell(approval, approversOf(approval), company);
      return saasSuccess();
    });

    api.post('/approval/decide', async request => {
      const { account, company } = request.var;
      const { approvalId, isApproved } = await bodyOf(request);
      const approval = all.get(asText(approvalId) ?? '');
      if (approval?.tenantId !== company.tenantId || !approversOf(approval).includes(account.id)) {
        throw new Refusal('403', '无权处理该审批');
      }
      if (approval.status !== Status.pending) throw new Refusal('409', '该审批已处理');
      const status = isApproved === true ? Status.approved : Status.rejected;
      storeAndTell({ ...approval, status }, [approval.applicantId], company);
      return saasSuccess();
    });

    api.post('/vey/sso/code', request => {
      for (const [code, { expiresAt }] of codes) if (expiresAt <= now()) codes.delete(code);
      const code = randomBytes(24).toString('base64url');
      const { tenantId } = request.var.company;
      codes.set(code, { saasToken: bearerToken(request), tenantId, expiresAt: now() + CODE_LIFE });
      return saasSuccess({ code });
    });
  }

  return {
    saasApi,
    seed({ company: { tenantId }, people, hasHistory }) {
      const applicantId = people[3]?.id;
      if (!hasHistory || !applicantId) return;
      all.put({
        id: nextId(),
        tenantId,
        applicantId,
        kind: '报销',
        reason: '测试机一台，2,399 元，发票已交财务',
        status: Status.pending,
        createdAt: now() - 3 * HOUR,
      });
    },
    pages(site) {
      site.post('/pages/index/redeem', async request => {
        const { code } = asTexts(await bodyOf(request), 'code');
        const credentials = codes.get(code);
        codes.delete(code);
        return credentials && credentials.expiresAt > now()
          ? saasSuccess(credentials)
          : saasRefused(new Refusal('401', '链接已失效', 401));
      });
    },
  };
}
