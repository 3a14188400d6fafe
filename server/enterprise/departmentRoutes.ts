/** Every member sees the departments; administrators change them. */
import { asText } from '../../src/core/read';
import { companiesOf, type Role } from '../accounts/companies';
import type { Account, Api, Context } from '../context';
import { bodyOf, Refusal, success } from '../replies';
import { checksOf, readName } from './checks';
import { type Department, departmentsOf } from './departments';

export function addDepartmentRoutes(api: Api, context: Context): void {
  const companies = companiesOf(context);
  const departments = departmentsOf(context);
  const checks = checksOf(context);

  api.get('/organization/getOrganizationDepartmentList', ({ req, var: { account } }) => {
    const { tenantId } = checks.caller(account, req.query('organizationId'), 'member');
    return success(departments.of(tenantId).map(show));
  });

  api.get('/organization/getDepartmentDetail', request =>
    success(show(reach(request.var.account, request.req.query('id'), 'member'))),
  );

  api.post('/organization/editDepartment', async request => {
    const body = await bodyOf(request);
    const { tenantId } = checks.caller(request.var.account, body.organizationId, 'admin');
    const [id, pid] = [asText(body.id), asText(body.pid)];
    const before = id
      ? departments.require(tenantId, id)
      : {
          id: context.nextId(),
          tenantId,
          parentId: pid ? departments.require(tenantId, pid).id : null,
          headId: null,
        };
    const name = readName(body.name, '部门名称');
    const beside = departments
      .of(tenantId)
      .filter(other => other.parentId === before.parentId && other.id !== before.id);
    if (beside.some(other => other.name === name)) throw new Refusal('000409', '已有同名的部门');
    const headId = body.userId === undefined ? before.headId : readHead(tenantId, body.userId);
    departments.put({ ...before, name, headId });
    return success();
  });

  api.get('/organization/deleteDepartment', request => {
    const { id, tenantId } = reach(request.var.account, request.req.query('id'), 'admin');
    const isInUse =
      departments.of(tenantId).some(({ parentId }) => parentId === id) ||
      companies.members(tenantId).some(({ departmentId }) => departmentId === id);
    if (isInUse) throw new Refusal('000409', '请先移走该部门的成员和子部门');
    departments.remove(id);
    return success();
  });

  /** For requests that name a department without its organisation. */
  function reach(account: Account, id: string | undefined, role: Role): Department {
    const { tenantId } = checks.caller(account, departments.get(id ?? '')?.tenantId, role);
    return departments.require(tenantId, id ?? '');
  }

  /** An empty text is nobody. */
  function readHead(tenantId: number, value: unknown): string | null {
    const userId = asText(value);
    if (userId && !companies.worksThere(tenantId, userId)) {
      throw new Refusal('000400', '负责人必须是本企业的在职成员');
    }
    return userId ?? null;
  }

  function show({ id, name, parentId, headId }: Department) {
    const head = context.accounts.byId(headId ?? '');
    return {
      id: BigInt(id),
      name,
      pid: parentId ? BigInt(parentId) : 0,
      userId: head?.id,
      userNickname: head?.nickname,
      userAvatar: head?.avatar,
    };
  }
}
