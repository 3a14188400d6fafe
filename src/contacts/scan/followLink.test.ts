import { companiesOf } from '../../../server/accounts/companies';
import { customersOf } from '../../../server/company/customers';
import { friendshipsOf } from '../../../server/friends/friendships';
import { groupsOf } from '../../../server/groups/groups';
import { hashIdsOf } from '../../../server/people/hashIds';
import { dailyAllowance } from '../../../server/records/allowance';
import { startPhone } from '../../../test/phone';
import { useYouthModeStore } from '../../core/device/youthMode';
import { asTexts } from '../../core/read';
import { TypeuEnum } from '../../im/connection/protocol';
import type { AlertButtons } from '../../platform/dialogs/alert.types';
import { parseQrLink, type QrLink } from './scanned';

const mockShowAlert = jest.fn();
jest.mock('../../platform/dialogs/alert', () => ({
  showAlert: (...alert: unknown[]) => mockShowAlert(...alert),
}));
jest.mock('../../platform/system/activity', () => require('../../../test/doubles/activity'));
jest.mock('../../platform/network/reachability', () => ({ reachability: { subscribe: () => {} } }));
jest.mock('../../im/messages/notificationSounds', () => ({ playSound: jest.fn() }));

let phone: Awaited<ReturnType<typeof startPhone>>;
beforeAll(async () => {
  for (const level of ['debug', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockImplementation();
  phone = await startPhone();
});
afterAll(() => phone.stop());
afterEach(() => phone.service.faults.clear());

/** The person agrees to everything. Resolves to what they read, and where they are afterwards. */
async function scan(kind: QrLink['kind'], value: string, isOpen = () => true) {
  const read: string[] = [];
  mockShowAlert.mockImplementation((_title: string, text: string, buttons: AlertButtons) => {
    read.push(text);
    buttons.at(-1)?.onPress?.();
  });
  const { followLink } = await import('./followLink');
  const next = await followLink({ kind, value }, { isOpen, setIsWaiting() {} });
  return [...read, next];
}

const idOf = (number: string) => phone.service.context.accounts.byPhone(number)?.id ?? '';
const codeOf = (id: string) => hashIdsOf(phone.service.context).of(id);

test("a user's code sends an application, but not in youth mode or after the scanner has closed", async () => {
  const chen = idOf('13800000005');
  const application = { applicant: phone.own, receiver: chen, customerStatus: 0, tenantId: null };
  const isWaiting = () => friendshipsOf(phone.service.context).isWaiting(application);
  const question = '确认向「陈静」发送好友申请？';
  expect(await scan('user', codeOf(chen), () => false)).toEqual(['leave']);

  useYouthModeStore.setState({ enabled: true });
  expect(await scan('user', codeOf(chen))).toEqual([
    question,
    '青少年模式下无法使用此功能',
    'scan on',
  ]);
  useYouthModeStore.setState({ enabled: false });
  expect(isWaiting()).toBe(false);

  expect(await scan('user', codeOf(chen))).toEqual([question, '已发送添加好友请求', 'leave']);
  expect(isWaiting()).toBe(true);

  const allowance = dailyAllowance(phone.service.context, 'friend_applications', 50);
  while (allowance.take(phone.own));
  const refusal = '今日添加好友次数已达上限，请明天再试';
  const read = await scan('user', codeOf(idOf('13800000006')));
  expect(read).toEqual([expect.any(String), refusal, 'scan on']);
});

test("a group's room opens only for who is in it", async () => {
  const { context, faults } = phone.service;
  const groups = groupsOf(context);
  const groupId = groups.create('读书会', phone.friend);
  groups.addMember(groupId, phone.friend);
  const room = { groupId, name: '读书会' };
  const question = '确认加入「读书会」？';
  expect(await scan('group', codeOf(groupId))).toEqual([question, room]);
  expect(await scan('group', codeOf(groupId))).toEqual(['你已在「读书会」中', room]);

  const ending = groups.create('读书会', phone.friend);
  faults.onPacket(({ typeu }) => {
    if (typeu === TypeuEnum.JOIN_GROUP) groups.dissolve(ending);
    return undefined;
  });
  expect(await scan('group', codeOf(ending))).toEqual([question, expect.any(String), 'scan on']);
});

test.each([
  ['13800000002', '是否同意成为对方的客户？'],
  ['13800000006', '扫码加入为对方客户？将发送好友申请'],
])('the code of %s makes the user their customer', async (number, question) => {
  const { context } = phone.service;
  const ownerId = idOf(number);
  const tenantId = String(companiesOf(context).of(ownerId)[0]?.tenantId);
  const code = customersOf(context).codeOf(ownerId, tenantId);
  expect(await scan('customer', code)).toEqual([question, '你已成为对方的客户', 'leave']);
  const [newest] = friendshipsOf(context).customers({ ownerId });
  expect(newest).toMatchObject({ userId: phone.own, tenantId });
});

test("a desktop's code signs it in once", async () => {
  const reply = await fetch(`${phone.service.httpUrl}/test/desktop`, { method: 'POST' });
  const token = parseQrLink(asTexts(await reply.json(), 'qrcode').qrcode)?.value ?? '';
  expect(await scan('login', token)).toEqual(['确认在桌面端登录？', '桌面端已成功登录', 'leave']);
  expect(await scan('login', token)).toContain('二维码已失效，请在桌面端刷新');
});

test.each(['user', 'group', 'customer'] as const)(
  'an unknown %s code has expired; without a server nobody knows',
  async kind => {
    expect(await scan(kind, 'x'.repeat(4000))).toEqual([
      expect.stringContaining('已失效'),
      'scan on',
    ]);
    phone.service.faults.onRequest(() => ({ status: 503, body: '' }));
    expect(await scan(kind, 'x')).toEqual(['网络异常，请稍后重试', 'scan on']);
  },
);
