import { asList, asTexts } from '../../src/core/read';
import { companiesOf } from '../accounts/companies';
import { customersOf } from '../company/customers';
import { friendshipsOf } from '../friends/friendships';
import { openOffice, type TestOffice } from '../testing/office';
import { departmentsOf } from './departments';

/** All four work at tenant 1001: 张伟 owns it, 李娜 administers it. 王芳 owns 1002, alone. */
let office: TestOffice;
let [zhang, li, wang, liu] = ['', '', '', ''];

const context = () => office.service.context;
const companies = () => companiesOf(context());
const member = (userId: string, tenantId = 1001) => companies().require(userId, tenantId).member;
const ask = async (userId: string, path: string, body?: unknown) =>
  (await office.request(userId, path, body)).message;

beforeEach(async () => {
  office = await openOffice();
  [zhang, li, wang, liu] = office.ids;
  await ask(wang, '/organization/createCompany', { companyName: '云帆', veyUserId: wang });
  departmentsOf(context()).put({
    id: '7',
    tenantId: 1001,
    name: '销售',
    parentId: null,
    headId: liu,
  });
});
afterEach(() => office.service.stop());

const resign = (asker: string, leaver: string, targetUserId: string) =>
  ask(asker, '/organization/resign', { orgId: 1001, employeeId: member(leaver).id, targetUserId });

test('a plain member, the owner of another company and who has left administer nothing', async () => {
  const { id } = member(liu);
  const names = { organizationId: 1001, orgId: 1001, tenantId: 1001 };
  const query = 'organizationId=1001&orgId=1001&tenantId=1001';
  const requests: [string, unknown?][] = [
    ['/organization/editOrganization', { id: 1001, name: '新名' }],
    ['/organization/deleteDepartment?id=7'],
    [`/organization/deleteOrganizationMember?id=${id}`],
    ...`organization/setOrganizationAdmin organization/editDepartment organization/resign
      organization/editOrganizationMember tenant/customer/list chat/settings/updateGroupSettings
      chat/sensitiveWord/add chat/sensitiveWord/edit chat/sensitiveWord/batchImport`
      .split(/\s+/)
      .map((path): [string, unknown] => [`/${path}`, names]),
    ...`organization/searchCandidateMembers organization/resignPreview tenant/customer/export
      chat/settings/getChatRetention chat/sensitiveWord/list chat/sensitiveWord/delete`
      .split(/\s+/)
      .map((path): [string] => [`/${path}?${query}`]),
  ];
  expect(await resign(zhang, li, liu)).toBe('成功');
  companies().remove(member(wang));

  for (const [path, body] of requests) {
    const replies = await Promise.all(
      [liu, wang, li].map(user => office.request(user, path, body)),
    );
    expect([path, ...replies.map(({ code }) => code)]).toEqual([
      path,
      '000206',
      '000205',
      '000205',
    ]);
  }
});

test('an administrator reaches nothing of another company through their own', async () => {
  const own = { organizationId: 1002 };
  const [ownId, foreignId] = [member(wang, 1002).id, member(liu).id];
  for (const [path, body, refusal] of [
    ['editDepartment', { id: 7, name: '夺来的' }, '部门不存在'],
    ['editDepartment', { pid: 7, name: '寄生' }, '部门不存在'],
    ['editDepartment', { name: '新部门', userId: liu }, '在职成员'],
    ['editOrganizationMember', { id: foreignId, name: '改名' }, '成员不存在'],
    ['editOrganizationMember', { id: ownId, departmentId: 7 }, '部门不存在'],
    ['editOrganizationMember', { userId: liu }, '请先邀请'],
    ['setOrganizationAdmin', { memberId: foreignId, administrator: 1 }, '成员不存在'],
    ['resign', { orgId: 1002, employeeId: foreignId, targetUserId: wang }, '成员不存在'],
    ['editOrganization', { id: 1002, name: '澄语科技' }, '已被使用'],
  ] as const) {
    expect(await ask(wang, `/organization/${path}`, { ...own, ...body })).toMatch(refusal);
  }
});

test('the members are listed by the company’s id too, which is all that a link may know', async () => {
  const path = `/organization/getOrganizationMemberList?organizationId=${companies().byTenant(1002)?.id}`;
  expect((await office.request(wang, path)).value).toMatchObject([{ userId: wang }]);
  expect(await ask(liu, path)).toMatch('不是该企业的成员');
});

test('an administrator gets rid of neither the owner nor another administrator', async () => {
  companies().save({ ...member(wang), role: 'admin' });
  const remove = (userId: string) =>
    ask(li, `/organization/deleteOrganizationMember?id=${member(userId).id}`);
  expect([await resign(li, zhang, liu), await remove(zhang)]).toEqual(
    Array(2).fill('企业主不能离开企业'),
  );
  expect([await resign(li, wang, liu), await remove(wang)]).toEqual(
    Array(2).fill('仅企业创建者可以进行此操作'),
  );
});

test('who was removed is sent to renew the session, which leads out of the company', async () => {
  const headers = { Authorization: `Bearer ${await office.token(liu)}`, 'X-Tenant-Id': '1001' };
  await ask(li, `/organization/deleteOrganizationMember?id=${member(liu).id}`);
  const reply = await fetch(`${office.service.httpUrl}/api/home/getBanner`, { headers });
  expect(reply.status).toBe(401);
});

test('what an edit leaves out stays, and an empty head is none', async () => {
  const edit = (fields: object) =>
    ask(li, '/organization/editDepartment', { organizationId: 1001, id: 7, ...fields });
  await edit({ name: '市场' });
  expect(departmentsOf(context()).get('7')).toMatchObject({ name: '市场', headId: liu });
  await edit({ name: '市场', userId: '' });
  expect(departmentsOf(context()).get('7')?.headId).toBeNull();

  const before = member(liu);
  const move = { organizationId: 1001, id: before.id, departmentId: 7 };
  await ask(li, '/organization/editOrganizationMember', move);
  expect(member(liu)).toEqual({ ...before, departmentId: '7' });
});

describe('a resignation', () => {
  let [stranger, friend] = ['', ''];
  const customerIds = async (employeeId: string) => {
    const path = `/organization/resignPreview?orgId=1001&employeeId=${employeeId}`;
    const { value } = await office.request(zhang, path);
    return asList(value).map(customer => asTexts(customer, 'friendId').friendId);
  };

  beforeEach(() => {
    stranger = context().accounts.create({ phone: '13900000001', nickname: '生客' }).id;
    friend = context().accounts.create({ phone: '13900000002', nickname: '熟客' }).id;
    friendshipsOf(context()).befriend(liu, friend);
    for (const id of [stranger, friend]) customersOf(context()).add(liu, id, '1001');
  });

  test('hands the customers over, and leaves the leaver only their friends', async () => {
    expect(await resign(li, liu, wang)).toBe('成功');
    expect((await customerIds(wang)).sort()).toEqual([stranger, friend]);
    expect(await customerIds(liu)).toEqual([]);
    const knows = (id: string) => friendshipsOf(context()).areFriends(liu, id);
    expect([knows(stranger), knows(friend)]).toEqual([false, true]);
    expect(departmentsOf(context()).get('7')?.headId).toBeNull();
  });

  test('changes nothing when one customer can’t be handed over, and removal is no way around', async () => {
    customersOf(context()).add(wang, stranger, '1002');
    expect(await resign(li, liu, wang)).toMatch('生客已是接收人在另一家企业的客户');
    expect(await ask(li, `/organization/deleteOrganizationMember?id=${member(liu).id}`)).toMatch(
      '还有客户',
    );
    expect(await customerIds(liu)).toHaveLength(2);
    expect(await customerIds(wang)).toEqual([]);
  });
});
