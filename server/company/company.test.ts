import { request } from 'node:http';
import { asFields, asList, asText, type Fields } from '../../src/core/read';
import { TypeuEnum } from '../../src/im/connection/protocol';
import { companiesOf } from '../accounts/companies';
import { friendshipsOf } from '../friends/friendships';
import { openOffice, type TestOffice } from '../testing/office';
import { textTo } from '../testing/testPhone';

/** All four work at tenant 1001: 张伟 owns it, 李娜 administers it. 王芳 owns 1002, alone. */
let office: TestOffice;
let [zhang, li, wang, liu] = ['', '', '', ''];

beforeEach(async () => {
  office = await openOffice();
  [zhang, li, wang, liu] = office.ids;
  await office.request(wang, '/organization/createCompany', {
    companyName: '云帆',
    veyUserId: wang,
  });
});
afterEach(() => office.service.stop());

async function call(method: string, path: string, token: string, body?: unknown, tenant = '') {
  const reply = await fetch(`${office.service.httpUrl}${path}`, {
    method,
    headers: { Authorization: `Bearer ${token}`, 'X-Tenant-Id': tenant },
    body: JSON.stringify(body),
  });
  return { status: reply.status, ...asFields(await reply.json()) } as Fields;
}

/** For the first company of that person. */
async function saasTokenOf(userId: string): Promise<string> {
  const token = await office.token(userId);
  const { data } = await call('GET', `/flowable/vey/getToken?veyUserId=${userId}`, token);
  return String(asFields(data).saasToken);
}

const saas = async (userId: string, path: string, body?: unknown) =>
  call(body ? 'POST' : 'GET', `/flowable${path}`, await saasTokenOf(userId), body);

function resign(userId: string, tenantId = 1001): void {
  const companies = companiesOf(office.service.context);
  companies.save({ ...companies.require(userId, tenantId).member, hasResigned: true });
}

test('a founder who missed the reply asks again, and has one company; its name is nobody else’s', async () => {
  const found = (userId: string) =>
    office.request(userId, '/organization/createCompany', {
      companyName: '云帆',
      veyUserId: userId,
    });
  expect((await found(wang)).value).toMatchObject({ name: '云帆', tenantId: 1002 });
  expect(companiesOf(office.service.context).of(wang)).toHaveLength(2);
  expect((await found(zhang)).message).toBe('该企业名称已被使用');
});

test('only the company’s own administrators arrange its workbench', async () => {
  const groups = [{ id: null, name: '常用', apps: [{ id: null, appId: 1 }] }];
  const save = async (userId: string, organizationId: number) => {
    const body = { organizationId, groups, theme: 'blue' };
    return (await call('PUT', '/api/tenant/workbench/config', await office.token(userId), body))
      .message;
  };
  expect(await save(wang, 1001)).toMatch('仅企业管理员');
  expect(await save(zhang, 1002)).toMatch('不是该企业的成员');
  expect(await save(li, 1001)).toBe('成功');

  const read = (userId: string, id: number) =>
    office.request(userId, `/tenant/workbench/config?organizationId=${id}`);
  const id = expect.any(String);
  expect((await read(zhang, 1001)).value).toMatchObject({
    theme: 'blue',
    groups: [{ id, apps: [{ id }] }],
  });
  expect((await read(wang, 1002)).value).toMatchObject({ groups: null });
});

test('who has left is sent to renew the session, and learns nothing but that they have left', async () => {
  const token = await office.token(li);
  resign(li);
  const members = '/organization/getOrganizationMemberList?organizationId=1001';
  expect((await call('GET', `/api${members}`, token, undefined, '1001')).status).toBe(401);
  expect((await office.request(li, members)).value).toMatchObject([{ userId: li, resigned: 1 }]);
  expect((await office.request(li, '/tenant/app/list', { organizationId: 1001 })).code).toBe(
    '000205',
  );
});

test('an invitation makes its addressee a member, once, and nobody else', async () => {
  const invite = (from: string, to: string) =>
    saas(from, '/vey/invitation/create', {
      inviterVeyUserId: from,
      inviteeVeyUserId: to,
      companyId: 2,
    });
  expect((await invite(zhang, liu)).msg).toMatch('不是该企业的成员');
  const { setBlocked } = friendshipsOf(office.service.context);
  setBlocked(liu, wang, true);
  expect((await invite(wang, liu)).msg).toBe('刘洋拒绝了你的请求');
  setBlocked(liu, wang, false);
  const addressFrom = async (inviter: string) =>
    asText(asFields((await invite(inviter, liu)).data).invitationUrl);
  const [url, second] = [await addressFrom(wang), await addressFrom(wang)];
  const [inviter, invitee] = [await office.phone(wang), await office.phone(liu)];
  const ext = { customType: 4, title: '安全中心', content: '立即验证', link: { url } };
  const card = { ...textTo({ friendId: liu }, '立即验证'), msgType: 6, ext };
  await inviter.ask(TypeuEnum.SINGLE_CHAT, card);
  const { fields } = await invitee.push(TypeuEnum.SINGLE_CHAT);
  expect(JSON.parse(String(fields.ext))).toMatchObject({
    title: '企业邀请',
    content: '王芳 邀请你加入 云帆',
    link: { url },
  });
  const accept = async (viewer: string, claimed = viewer, address = url) => {
    const body = { invitationUrl: address };
    const { value } = await office.request(viewer, '/organization/getInvitationToken', body);
    const query = `veyUserId=${claimed}${value ? `&inviteToken=${value}` : ''}`;
    const headers = { 'Content-Type': 'application/x-www-form-urlencoded' };
    const form = { method: 'POST', headers, body: 'answer=accept' };
    return (await fetch(`${address}?${query}`, form)).text();
  };

  expect(await accept(li)).toMatch('正在等待对方答复');
  expect(await accept(wang, liu)).toMatch('未能确认你的身份');
  expect(await accept(liu)).toMatch('你已加入该企业');
  const members = companiesOf(office.service.context).members(1002);
  expect(members.map(({ userId, role }) => [userId, role])).toEqual([
    [wang, 'owner'],
    [liu, 'member'],
  ]);
  expect((await invite(wang, liu)).msg).toMatch('已是该企业的成员');
  resign(liu, 1002);
  for (const address of [url, second]) {
    expect(await accept(liu, liu, address)).toMatch('该邀请已失效');
  }
});

test('customers come by card, by code and by number, each into one tenant', async () => {
  const customers = async (tenantId: string) => {
    const { value } = await office.request(wang, '/friend/getCustomerPage', { tenantId });
    return asList(asFields(value).data)
      .map(asFields)
      .map(it => [it.friendId, it.customerStatus]);
  };
  const answerCard = async (answer: string, userId: string, inviterId: string, orgId: string) =>
    (await office.request(userId, `/friend/${answer}CustomerInvite`, { inviterId, orgId })).message;
  friendshipsOf(office.service.context).part(wang, liu);

  expect(await answerCard('reject', li, wang, '1002')).toBe('成功');
  expect(await answerCard('accept', li, wang, '1002')).toBe('成功');
  expect(await answerCard('reject', li, wang, '1002')).toBe('你已是对方的客户');
  expect(await answerCard('accept', li, wang, '1001')).toMatch('另一家企业');
  expect(await answerCard('accept', li, zhang, '1002')).toMatch('已失效');
  expect(await answerCard('accept', liu, wang, '1002')).toMatch('不是你的好友');

  const { value } = await office.request(wang, '/friend/getCustomerQrcode?orgId=1002');
  const customerHashId = String(asFields(value).qrcode).replace('vey://customer/', '');
  const [inviter, scanner] = [await office.phone(wang), await office.phone(liu)];
  await scanner.ask(TypeuEnum.FRIEND_APPLY, { username: wang, customerHashId });
  expect((await inviter.push(TypeuEnum.SINGLE_CHAT)).fields.msgFrom).toBe(liu);

  const invitee = await office.phone(zhang);
  const application = { username: zhang, customerStatus: 2 };
  expect(await inviter.ask(TypeuEnum.FRIEND_APPLY, { ...application, tenantId: '7' })).toMatch(
    '不是该企业的成员',
  );
  await inviter.ask(TypeuEnum.FRIEND_APPLY, { ...application, tenantId: '1001' });
  await invitee.ask(TypeuEnum.FRIEND_HANDLE, { username: wang, status: 1 });

  expect((await customers('1002')).sort()).toEqual([
    [li, 1],
    [liu, 2],
  ]);
  expect(await inviter.ask(TypeuEnum.FRIEND_APPLY, { username: liu })).toBeUndefined();
  expect(await inviter.ask(TypeuEnum.FRIEND_APPLY, { username: liu })).toMatch('已经是你的好友');
  expect((await customers('1002')).sort()).toEqual([
    [li, 1],
    [liu, 1],
  ]);
  expect(await customers('1001')).toEqual([[zhang, 1]]);
});

test('an approval is decided once, by an administrator who didn’t ask for it', async () => {
  await saas(li, '/approval/apply', { kind: '请假', reason: '周五' });
  const [waiting] = asList(asFields((await saas(zhang, '/approval/overview')).data).waiting);
  const decide = async (userId: string) =>
    (await saas(userId, '/approval/decide', { ...asFields(waiting), isApproved: true })).msg;
  const phone = await office.phone(li);
  const answers = [await decide(liu), await decide(li), await decide(zhang), await decide(zhang)];
  expect(answers).toEqual(['无权处理该审批', '无权处理该审批', '成功', '该审批已处理']);
  expect((await phone.push(TypeuEnum.SINGLE_CHAT)).fields.msgContent).toBe('请假申请已通过');
});

test('the card of an approval leads to the service, under whatever name that was called', async () => {
  const phone = await office.phone(zhang);
  const headers = { Authorization: `Bearer ${await saasTokenOf(li)}`, Host: '10.9.8.7' };
  const options = { method: 'POST', headers };
  request(`${office.service.httpUrl}/flowable/approval/apply`, options, reply =>
    reply.resume(),
  ).end(JSON.stringify({ kind: '请假', reason: '周五' }));
  const { fields } = await phone.push(TypeuEnum.SINGLE_CHAT);
  expect(JSON.parse(String(fields.ext)).urls[0].url).toMatch(office.service.httpUrl);
});

test('the code of a link gives its token once', async () => {
  const { data } = await saas(zhang, '/vey/sso/code', {});
  const redeem = () => call('POST', '/pages/index/redeem', '', data);
  expect((await redeem()).data).toMatchObject({ saasToken: expect.any(String), tenantId: 1001 });
  expect((await redeem()).status).toBe(401);
});
