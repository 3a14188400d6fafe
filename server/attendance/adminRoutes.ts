/** Groups, their rules and their members: for the company's administrators only. */

import type { SpecialDate } from '../../src/attendance/admin/records';
import { asFields, asList, asText, asTextList } from '../../src/core/read';
import { beijingTime } from '../../src/core/time/beijingTime';
import { toDateKey } from '../../src/core/time/calendar';
import { companiesOf, type Member } from '../accounts/companies';
import type { Context, SaasApi } from '../context';
import { departmentsOf } from '../enterprise/departments';
import { nameOf } from '../people/people';
import { pageOf } from '../records/paging';
import { jsonOf, saasSuccess } from '../replies';
import { type Books, type Group, keyOf } from './books';
import {
  check,
  type Query,
  requireConfig,
  requireGroup,
  requireMonth,
  requireRule,
  requireSpecialDate,
} from './checks';
import { changeGroup, leaveGroup } from './stays';

const GROUP = '/admin/attendance/group';
const RULE = '/admin/attendance/rule';

const dayOf = ({ groupId, specialDate }: SpecialDate) => `${groupId} ${specialDate}`;

interface Asked {
  tenantId: number;
  /** Of the path and of the query. */
  params: Query;
  body: unknown;
  /** Refuses one of another company. */
  group(id: unknown): Group;
}

export function addAdminRoutes(api: SaasApi, context: Context, books: Books): void {
  const { groups, memberships, specialDates } = books;
  const companies = companiesOf(context);

  const on = (method: string, path: string, answer: (asked: Asked) => unknown) =>
    api.on(method, path, async request => {
      const body = await jsonOf(request);
      const { tenantId } = request.var.company;
      companies.require(request.var.account.id, tenantId, 'admin');
      const group = (id: unknown) => {
        const found = groups.get(asText(id) ?? '');
        check(found?.tenantId === tenantId, '考勤组不存在');
        return found;
      };
      const params = { ...request.req.query(), ...request.req.param() };
      return saasSuccess(context.changes.run(() => answer({ tenantId, params, body, group })));
    });

  const staffOf = (tenantId: number) =>
    companies.members(tenantId).filter(({ hasResigned }) => !hasResigned);
  const membersOf = ({ id }: Group) => memberships.find(({ groupId }) => groupId === id, id);
  const departmentOf = ({ departmentId, tenantId }: Member) =>
    (departmentsOf(context).get(departmentId ?? '') ?? companies.byTenant(tenantId))?.name;

  on('GET', `${GROUP}/page`, ({ tenantId, params }) => {
    const { data, total } = pageOf(groups.of(tenantId), {
      pageNo: params.page,
      pageSize: params.size,
    });
    return {
      records: data.map(({ rule: _, config: __, former: ___, ...listed }) => listed),
      total,
    };
  });
  on('POST', GROUP, ({ tenantId, body }) => {
    groups.put({ ...requireGroup(asFields(body)), id: context.nextId(), tenantId });
  });
  on('PUT', `${GROUP}/:id`, ({ group, params, body }) => {
    const changed = { ...group(params.id), ...requireGroup(asFields(body)) };
    changeGroup(books, changed, context.now());
  });
  on('DELETE', `${GROUP}/:id`, ({ group, params }) => {
    const doomed = group(params.id);
    // Its special dates stay: the days of those who were in it are still judged by them.
    for (const member of membersOf(doomed)) leaveGroup(books, member, context.now());
    groups.remove(doomed.id);
  });

  on('GET', `${RULE}/special-dates`, ({ group, params }) => {
    const { year, month } = requireMonth(params);
    const prefix = toDateKey(year, month, 1).slice(0, 8);
    return books
      .specialDatesOf(group(params.groupId))
      .filter(({ specialDate }) => specialDate.startsWith(prefix))
      .sort((one, other) => one.specialDate.localeCompare(other.specialDate));
  });
  on('POST', `${RULE}/special-dates/batch`, ({ tenantId, group, body }) => {
    const dates = asList(body).map(asFields).map(requireSpecialDate);
    for (const groupId of new Set(dates.map(date => date.groupId))) group(groupId);
    // Read once, since a batch can be as long as the list.
    const own = specialDates.of(tenantId).filter(({ groupId }) => groupId);
    const byId = new Map(own.map(date => [date.id, date]));
    const byDay = new Map(own.map(date => [dayOf(date), date]));
    for (const date of dates) {
      const before = byId.get(date.id ?? '');
      check(!date.id || before?.groupId === date.groupId, '特殊日期不存在');
      // A day has one meaning: the newer takes the place of the older.
      for (const former of [before, byDay.get(dayOf(date))]) {
        if (!former) continue;
        specialDates.remove(former.id);
        byId.delete(former.id);
        byDay.delete(dayOf(former));
      }
      const stored = specialDates.put({ ...date, id: date.id ?? context.nextId(), tenantId });
      byId.set(stored.id, stored);
      byDay.set(dayOf(stored), stored);
    }
  });
  on('DELETE', `${RULE}/special-dates/:id`, ({ tenantId, params: { id = '' } }) => {
    const date = specialDates.get(id);
    check(date?.tenantId === tenantId && date.groupId, '特殊日期不存在');
    specialDates.remove(id);
  });

  on('GET', `${RULE}/clock-config/:id`, ({ group, params }) => group(params.id).config);
  on('POST', `${RULE}/clock-config`, ({ group, body }) => {
    const fields = asFields(body);
    const changed = { ...group(fields.groupId), config: requireConfig(fields) };
    changeGroup(books, changed, context.now());
  });
  on('GET', `${RULE}/:id`, ({ group, params }) => group(params.id).rule);
  on('POST', `${RULE}/save`, ({ group, body }) => {
    const fields = asFields(body);
    const changed = { ...group(fields.groupId), rule: requireRule(fields) };
    changeGroup(books, changed, context.now());
  });

  on('GET', `${GROUP}/:id/members`, ({ tenantId, group, params }) => {
    const staff = new Set(staffOf(tenantId).map(({ userId }) => userId));
    return membersOf(group(params.id)).map(({ userId, joinedAt }) => ({
      userId,
      enabledMark: Number(staff.has(userId)),
      creatorTime: beijingTime(joinedAt),
    }));
  });
  on('POST', `${GROUP}/members/batch-add`, ({ tenantId, group, params, body }) => {
    const groupId = group(params.groupId).id;
    for (const userId of asTextList(body)) {
      check(companies.member(tenantId, userId)?.hasResigned === false, '该用户不是企业成员');
      const id = keyOf({ tenantId, userId });
      const known = memberships.get(id);
      check(!known || known.groupId === groupId, '该成员已在其他考勤组');
      if (!known) memberships.put({ id, tenantId, userId, groupId, joinedAt: context.now() });
    }
  });
  on('POST', `${GROUP}/members/batch-remove`, ({ group, params, body }) => {
    const leaving = asTextList(body);
    for (const member of membersOf(group(params.groupId))) {
      if (leaving.includes(member.userId)) leaveGroup(books, member, context.now());
    }
  });
  on('GET', `${GROUP}/unassigned/users`, ({ tenantId, params }) => {
    const excluded = params.excludeIds?.split(',') ?? [];
    return staffOf(tenantId)
      .filter(member => !excluded.includes(member.userId) && !memberships.get(keyOf(member)))
      .map(member => ({
        userId: member.userId,
        nickname: member.name,
        phone: member.phone,
        deptName: departmentOf(member),
      }));
  });
  on('POST', '/permission/Users/getUserList', ({ tenantId, body }) => ({
    list: [...new Set(asTextList(asFields(body).userId))].flatMap(userId => {
      const member = companies.member(tenantId, userId);
      // Whoever was removed from the company stands in the group until somebody removes them there.
      const isListed = member ?? memberships.get(keyOf({ tenantId, userId }));
      if (!isListed) return [];
      const name = member?.name ?? nameOf(context.accounts, userId);
      return {
        id: userId,
        realName: name,
        fullName: name,
        mobilePhone: member?.phone,
        organize: member && departmentOf(member),
      };
    }),
  }));
}
