import { setTimeout as wait } from 'node:timers/promises';
import { startPhone } from '../../../test/phone';
import { useAuthStore } from '../../auth/authStore';
import { readStoredMessage } from '../../core/messages/content';
import { messageDAO } from '../../storage';
import { reminderApi } from './reminderApi';
import { reminderService } from './reminderService';

jest.mock('../../platform/system/activity', () => require('../../../test/doubles/activity'));
jest.mock('../../platform/network/reachability', () => ({
  reachability: { subscribe: () => () => {} },
}));
jest.mock('../../im/messages/notificationSounds', () => ({ playSound: jest.fn() }));
jest.mock('../../core/log');

let phone: Awaited<ReturnType<typeof startPhone>>;
beforeAll(async () => {
  phone = await startPhone();
});
afterEach(() => jest.restoreAllMocks());
afterAll(() => phone.stop());

const remind = (conversationId: string, content: string, remindAt = Date.now() + 50) =>
  reminderService.scheduleReminder({
    messageId: content,
    conversationId,
    conversationName: '李娜',
    isGroup: false,
    content,
    remindAt,
  });

const statuses = async (conversationId: string) =>
  (await reminderService.getConversationReminders(conversationId)).map(({ status }) => status);

async function cards(conversationId: string) {
  const combineId = messageDAO.generateCombineId(phone.own, 'bot_message');
  const rows = await messageDAO.getNewestMessages({ combineId }, 50);
  return rows
    .map(row => readStoredMessage(row).extra)
    .filter(extra => extra?.sourceConversationId === conversationId)
    .map(extra => extra?.sourceContent);
}

test('a reminder whose answer was lost is asked for again, and its card comes once', async () => {
  await remind('lost', '交周报');
  await wait(60);
  const { send } = reminderApi;
  jest.spyOn(reminderApi, 'send').mockImplementationOnce(async reminder => {
    await send(reminder);
    throw new Error('timeout');
  });
  await reminderService.checkAndTriggerReminders();
  expect(await statuses('lost')).toEqual(['PENDING']);
  await reminderService.checkAndTriggerReminders();
  expect(await statuses('lost')).toEqual(['SENT']);

  // By the timer, and behind any second card.
  reminderService.start();
  await remind('lost', '订会议室');
  while (!(await cards('lost')).includes('订会议室')) await wait(10);
  reminderService.stop();
  expect(await cards('lost')).toEqual(['订会议室', '交周报']);
});

test('a past time and the same reminder again are refused in words', async () => {
  await expect(remind('refused', '晚了', Date.now())).rejects.toThrow('提醒时间必须晚于当前时间');
  const later = Date.now() + 3_600_000;
  await remind('refused', '一次', later);
  await expect(remind('refused', '一次', later)).rejects.toThrow('已有提醒');
});

test('a running check sends nothing that was cancelled meanwhile, nor under another account', async () => {
  await remind('running', '一');
  const second = await remind('running', '二');
  await remind('running', '三');
  await remind('running', '四');
  await wait(60);
  const { user } = useAuthStore.getState();
  const send = jest.spyOn(reminderApi, 'send').mockImplementation(async ({ content }) => {
    if (content === '一') await reminderService.cancelReminder(second);
    else useAuthStore.setState({ user: user && { ...user, username: phone.friend } });
    return 'id';
  });
  await reminderService.checkAndTriggerReminders();
  useAuthStore.setState({ user });
  expect(send.mock.calls.map(([{ content }]) => content)).toEqual(['一', '三']);
});
