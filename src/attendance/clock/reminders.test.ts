import { showAlert } from '../../platform/dialogs/alert';
import { AttendanceReminderScheduler } from './reminders';

jest.mock('../../platform/dialogs/alert');

const HOURS = { checkIn: '9:00', checkOut: '2026-12-10 18:00:00' };

beforeEach(() => {
  jest.mocked(showAlert).mockClear();
  jest.spyOn(console, 'debug').mockImplementation();
});
afterEach(() => jest.useRealTimers());

test.each([
  ['08:00', 1, 15, HOURS, ['08:45 距离上班时间还有15分钟', '17:45 距离下班时间还有15分钟']],
  ['08:45', 1, 15, HOURS, ['17:45 距离下班时间还有15分钟']],
  ['17:50', 1, 0, HOURS, ['18:00 距离下班时间还有0分钟']],
  ['08:00', 0, 15, HOURS, []],
  ['08:00', 1, 15, { checkIn: '9h05' }, []],
])('set at %s (on: %d, %d minutes ahead, %j)', (now, enabled, minutes, hours, expected) => {
  jest.useFakeTimers({ now: new Date(`2026-12-10T${now}`) });
  const shown: string[] = [];
  jest.mocked(showAlert).mockImplementation((_, content) => {
    shown.push(`${new Date().toTimeString().slice(0, 5)} ${content}`);
  });
  AttendanceReminderScheduler.schedule(1, 5, HOURS);
  AttendanceReminderScheduler.schedule(enabled, minutes, hours);
  jest.runAllTimers();
  expect(shown).toEqual(expected);
});
