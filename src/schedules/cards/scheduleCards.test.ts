import { setTimeout as wait } from 'node:timers/promises';
import type { Peer } from '../../im/messages/peer';
import { anEvent } from '../testEvent';
import {
  buildScheduleCardExt,
  notifyScheduleParticipants,
  scheduleCardFromEvent,
} from './scheduleCards';

const mockSteps: string[] = [];
const mockWait = wait;
jest.mock('../../auth/ownUser', () => ({ ownUserId: () => 'me' }));
jest.mock('../../im/messages/sendMessage', () => ({
  sendMessage({ id }: Peer) {
    mockSteps.push(id);
    const accepted = mockWait(1).then(() => {
      mockSteps.push('answered');
      if (id === 'li') throw new Error('refused');
    });
    return { accepted };
  },
}));

const card = scheduleCardFromEvent(anEvent({ location: ' 三楼 ', description: ' ' }));

test('a card leaves out what is empty', () => {
  expect(Object.entries(JSON.parse(buildScheduleCardExt(card, 'meeting')))).toEqual([
    ['customType', 9],
    ['eventId', 'series'],
    ['title', '周会'],
    ['startsAt', card.startsAt],
    ['endsAt', card.endsAt],
    ['timezone', 'Asia/Shanghai'],
    ['location', '三楼'],
  ]);
});

test('cards go out one after the other, the conversation’s first, past one that fails', async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  const to = { sessionId: 'group', isGroup: true, recipientIds: ['li', 'wang'] };
  expect(await notifyScheduleParticipants({ card, kind: 'schedule', ...to })).toBe(1);
  expect(mockSteps.join(' ')).toBe('group answered li answered wang answered');
});
