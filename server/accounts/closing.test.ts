import { TypeuEnum } from '../../src/im/connection/protocol';
import { groupsOf } from '../groups/groups';
import { openOffice, type TestOffice } from '../testing/office';
import { textTo } from '../testing/testPhone';
import { companiesOf } from './companies';

let office: TestOffice;
beforeEach(async () => {
  office = await openOffice();
});
afterEach(() => office.service.stop());

const close = (userId: string) => office.request(userId, '/user/closeUser');

function groupOf(owner: string, ...members: string[]): string {
  const groups = groupsOf(office.service.context);
  const id = groups.create('读书会', owner);
  for (const member of [owner, ...members]) groups.addMember(id, member);
  return id;
}

test('the groups of a closed account go on without it, and nobody reaches it any more', async () => {
  const [zhang, li, wang, liu] = office.ids;
  const groups = groupsOf(office.service.context);
  const shared = [groupOf(liu, wang, li), groupOf(liu, wang, li), groupOf(zhang, liu)];
  groups.setAdministrator(shared[1] ?? '', li, true);
  const alone = groupOf(liu);
  const phone = await office.phone(li);

  await close(liu);

  expect(shared.map(id => groups.find(id).owner)).toEqual([wang, li, zhang]);
  expect([groups.exists(alone), groups.joinedBy(liu)]).toEqual([false, []]);
  expect((await phone.push(TypeuEnum.CHANGE_OWNER)).fields.to).toBe(wang);
  expect([
    await phone.ask(TypeuEnum.SINGLE_CHAT, textTo({ friendId: liu }, '在吗')),
    await phone.ask(TypeuEnum.INVITE_TO_GROUP, { groupId: shared[1], users: [liu] }),
  ]).toEqual(['对方账号已注销', '刘洋的账号已注销']);
  const { value } = await office.request(li, `/friend/getFriendBasicProfile?username=${liu}`);
  expect(value).toMatchObject({ nickname: '刘洋', realName: '', city: '', signature: '' });
});

test('a company passes to an administrator; without one its owner and their groups stay', async () => {
  const { context } = office.service;
  const [, li, , liu] = office.ids;
  const [owner, colleague] = [liu, li].map(context.accounts.byId);
  if (!owner || !colleague) throw new Error('not seeded');
  const companies = companiesOf(context);
  const { tenantId } = companies.create('小店', owner);
  const member = companies.join(tenantId, colleague);
  const groupId = groupOf(liu, li);

  expect(JSON.stringify(await close(liu))).toContain('请先为「小店」设置一位管理员');
  expect(groupsOf(context).find(groupId).owner).toBe(liu);

  companies.save({ ...member, role: 'admin' });
  expect((await close(liu)).code).toBe('000000');
  expect(companies.members(tenantId).map(({ role }) => role)).toEqual(['member', 'owner']);
});
