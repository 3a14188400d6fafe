import {
  act,
  fireEvent,
  render,
  renderHook,
  screen,
  userEvent,
  waitFor,
} from '@testing-library/react-native';
import { companiesOf } from '../../../server/accounts/companies';
import { OFFICE } from '../../../server/attendance/office';
import { type Service, startService } from '../../../server/service';
import { setActivity } from '../../../test/doubles/activity';
import { connection } from '../../../test/doubles/netinfo';
import { signIn } from '../../../test/phone';
import { useAuthStore } from '../../auth/authStore';
import { normalizeSession } from '../../auth/signInReply';
import { clearLocalAuth } from '../../auth/signOut';
import { ensureSaasToken } from '../../auth/workspace/saasSession';
import { fetchSaaSTokenByTenant } from '../../auth/workspace/workspace';
import { StorageUtils } from '../../core/device/keyValue';
import { syncEmitter } from '../../core/events';
import { DAY, HOUR } from '../../core/time/durations';
import { showAlert } from '../../platform/dialogs/alert';
import { environment } from '../../platform/system/environment';
import { attendanceApi } from '../attendanceApi';
import { normalizeAttendanceRecords } from '../records';
import { AttendanceScreen } from './AttendanceScreen';
import { AttendanceSettingsScreen } from './AttendanceSettingsScreen';
import { useAttendanceStore } from './attendanceStore';
import { checkIn, createRefresh } from './clocking';
import { getDeviceClockInfo } from './deviceClockInfo';
import { AttendanceReminderScheduler } from './reminders';
import { useAttendance } from './useAttendance';

jest.mock('../../platform/dialogs/alert');
jest.mock('@react-navigation/native', () => ({ useNavigation: () => ({}) }));
jest.mock('../../platform/system/activity', () => require('../../../test/doubles/activity'));
jest.mock('../../platform/privacy/location', () => ({
  locationService: {
    current: () => Promise.reject(new Error('No position')),
    isRough: async () => true,
  },
}));

let service: Service;
let asked: string[];
const store = useAttendanceStore.getState;
const onWifi = (details: object) => Object.assign(connection, { details });
const count = (end: string) => asked.filter(path => path.endsWith(end)).length;
const answer = (end: string, status: number, body: unknown) =>
  service.faults.onRequest(({ path }) => (path.endsWith(end) ? { status, body } : undefined));

beforeEach(async () => {
  jest.mocked(showAlert).mockClear();
  for (const level of ['warn', 'debug'] as const) jest.spyOn(console, level).mockImplementation();
  service = await startService({ seed: 'people' });
  // A Monday, before work.
  service.context.now = () => Date.parse('2035-03-05T08:50+08:00');
  Object.assign(environment, service.settings, { simulatedPosition: undefined });
  const id = service.context.accounts.byPhone('13800000001')?.id ?? '';
  const session = normalizeSession(await signIn('13800000001'), Date.now());
  useAuthStore.getState().setSession({ id, username: id }, session);
  await ensureSaasToken();
  onWifi(OFFICE.wifi);
  asked = [];
  service.faults.onRequest(({ path }) => void asked.push(path));
});

afterEach(async () => {
  await act(clearLocalAuth);
  AttendanceReminderScheduler.cancelAll();
  await service.stop();
});

test('what the phone keeps to itself is left out', async () => {
  onWifi({ ssid: '<unknown ssid>', bssid: '02:00:00:00:00:00' });
  expect(await getDeviceClockInfo()).toStrictEqual({});
});

test('the access point goes by its whole address, of which an iPhone leaves out zeros', async () => {
  onWifi({ bssid: '0:1a:2b:3:4d:e' });
  expect(await getDeviceClockInfo()).toStrictEqual({ wifiMac: '00:1a:2b:03:4d:0e' });
});

test.each([
  ['a tap', (retry: Parameters<typeof userEvent.press>[0]) => userEvent.press(retry)],
  ['a network', () => act(() => void syncEmitter.emit('backOnline'))],
])('records that could not be fetched do not pass for none, and come with %s', async (_, goOn) => {
  answer('/today', 500, {});
  await render(<AttendanceScreen />);
  const retry = await screen.findByRole('button', { name: '加载失败，点击重试' });
  expect(screen.queryByText('暂无打卡记录')).toBeNull();

  service.faults.clear();
  await goOn(retry);
  expect(await screen.findByText('暂无打卡记录')).toBeOnTheScreen();
});

test('a day that is being fetched is not asked for again: quick clock would miss the answer', async () => {
  useAttendanceStore.setState({ hasTodayFailed: true });
  service.faults.onRequest(() => ({ delay: 50 }));
  const { result } = await renderHook(useAttendance);
  await act(() => void syncEmitter.emit('backOnline'));
  await waitFor(() => expect(result.current.hasTodayFailed).toBe(false));
  expect(count('/today')).toBe(1);
});

test('an accepted clock is a success, whatever its reply and the next fetch bring', async () => {
  answer('/check-in', 200, { code: 200 });
  answer('/today', 500, {});
  await checkIn(await getDeviceClockInfo());
  expect(jest.mocked(showAlert).mock.calls).toEqual([['打卡成功', undefined]]);
});

test('whoever seems to be elsewhere hears that the phone gave only a rough position', async () => {
  void checkIn({ lat: 31, lng: 121 });
  await waitFor(() => expect(showAlert).toHaveBeenCalled());
  const [[, question] = []] = jest.mocked(showAlert).mock.calls;
  expect(question).toMatch(/^当前打卡结果为: .*，是否继续？\n系统只提供了大致位置/);
});

test('a clock that another phone has made shows once this one is refused', async () => {
  const info = await getDeviceClockInfo();
  await attendanceApi.checkIn(info);
  await checkIn(info);
  expect(showAlert).toHaveBeenCalledWith('打卡失败', '今天已经打过上班卡了');
  expect(store().todayRecords).toHaveLength(1);
});

test('a clock of which only the reply was lost is a success', async () => {
  const info = await getDeviceClockInfo();
  const { checkIn: send } = attendanceApi;
  const lost = jest.spyOn(attendanceApi, 'checkIn').mockImplementation(async sent => {
    await send(sent);
    throw new Error('Network Error');
  });
  await checkIn(info);
  expect(showAlert).toHaveBeenCalledWith('打卡成功', '时间: 08:50:00\n方式: WiFi\n结果: 正常');
  lost.mockRestore();
});

test('quick clock runs once it is switched on, and pauses after an attempt', async () => {
  const refresh = createRefresh();
  await refresh();
  expect(count('/quick')).toBe(0);
  await attendanceApi.updateQuickClock(true);
  await refresh();
  await refresh();
  expect(count('/quick')).toBe(1);
  expect(store().todayRecords).toMatchObject([{ clockType: 1, clockMethod: 8, clockResult: 1 }]);
});

test("a failed fetch keeps the working day's records, also after midnight, but no former ones", async () => {
  const night = { checkIn: '2035-03-05T22:00+08:00' };
  const cases = [
    ['2035-03-05', {}, '06T04:30'],
    ['2035/03/05', {}, '06T05:30'],
    ['2035-03-05', night, '06T06:05'],
    [Date.parse('2035-03-05T12:00'), night, '06T18:30'],
  ] as const;
  const failing = jest.spyOn(attendanceApi, 'getTodayStatus').mockRejectedValue(new Error());
  const clock = jest.spyOn(Date, 'now');
  const kept: number[] = [];
  for (const [clockDate, todayStatus, time] of cases) {
    useAttendanceStore.setState({
      todayRecords: normalizeAttendanceRecords([{ id: 1, clockType: 1, clockDate }]),
      overview: { timezone: 'Asia/Shanghai', todayStatus },
    });
    clock.mockReturnValue(Date.parse(`2035-03-${time}+08:00`));
    await store().fetchTodayStatus();
    kept.push(store().todayRecords.length);
  }
  for (const mock of [failing, clock]) mock.mockRestore();
  expect(kept).toEqual([1, 0, 1, 0]);
});

test("wherever the phone is, the screen goes by the company's clock", async () => {
  await attendanceApi.checkIn(await getDeviceClockInfo());
  await render(<AttendanceScreen />);
  expect(screen.queryByText('暂无打卡记录')).toBeNull();
  await screen.findByText('已打卡 08:50');
  await waitFor(() => expect(store().overview).not.toBeNull());
  const timeZone = 'Asia/Shanghai';
  const hour = new Date().toLocaleTimeString('en-GB', { timeZone, hour: '2-digit' });
  expect(screen.getByRole('timer')).toHaveTextContent(new RegExp(`^${hour}:`));
  // As after midnight: the phone's date is another than that of the working day.
  expect(screen.getByText('3月5日打卡记录')).toBeOnTheScreen();
});

test('answers that come after signing out are not kept', async () => {
  await attendanceApi.checkIn({});
  service.faults.onRequest(() => ({ delay: 100 }));
  const refreshing = createRefresh()();
  await waitFor(() => expect(count('/settings')).toBe(1));
  await clearLocalAuth();
  await refreshing;
  expect(store()).toMatchObject({ settings: null, overview: null, todayRecords: [] });
});

test('an open screen shows the day at the company that was switched to', async () => {
  await attendanceApi.checkIn(await getDeviceClockInfo());
  const owner = service.context.accounts.byPhone('13800000001');
  const other = owner && companiesOf(service.context).create('云帆', owner);
  const { result } = await renderHook(useAttendance);
  await waitFor(() => expect(result.current.hasCheckedIn).toBe(true));
  await act(() => fetchSaaSTokenByTenant(other?.tenantId ?? ''));
  expect(result.current.hasCheckedIn).toBe(false);
  await act(() => fetchSaaSTokenByTenant(1001));
  await waitFor(() => expect(result.current.hasCheckedIn).toBe(true));
});

test('a screen that is left open moves on to the new working day, and clocks nobody in', async () => {
  await attendanceApi.checkIn(await getDeviceClockInfo());
  await attendanceApi.updateQuickClock(true);
  const quickClock = jest.spyOn(attendanceApi, 'quickClock');
  const intervals = jest.spyOn(globalThis, 'setInterval');
  const { result } = await renderHook(useAttendance);
  const hourly = intervals.mock.calls.filter(([, period]) => period === HOUR);
  intervals.mockRestore();
  await waitFor(() => expect([result.current.hasCheckedIn, count('/quick')]).toEqual([true, 1]));
  // Else it may come to the service on the new day, and clock in.
  await expect(quickClock.mock.results[0]?.value).rejects.toThrow();
  service.context.now = () => Date.parse('2035-03-06T08:50+08:00');
  await act(() => hourly.forEach(([work]) => void work()));
  await waitFor(() =>
    expect(result.current).toMatchObject({ hasCheckedIn: false, loading: false }),
  );
  expect(count('/quick')).toBe(1);
});

test('working hours without a date are those of each new day: it has its own reminders', async () => {
  answer('/overview', 200, { code: 200, data: { todayStatus: { checkOut: '18:00' } } });
  const schedule = jest.spyOn(AttendanceReminderScheduler, 'schedule');
  const { unmount } = await renderHook(useAttendance);
  await waitFor(() => expect([schedule.mock.calls.length, store().loading]).toEqual([1, false]));
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + DAY);
  await act(() => {
    setActivity('background');
    setActivity('active');
  });
  expect(schedule).toHaveBeenCalledTimes(2);
  await unmount();
  for (const mock of [clock, schedule]) mock.mockRestore();
});

test('a lead time that was typed for one company is not saved at the next', async () => {
  const owner = service.context.accounts.byPhone('13800000001');
  const other = owner && companiesOf(service.context).create('云帆', owner);
  await attendanceApi.updateRemind(true);
  const { unmount } = await render(<AttendanceSettingsScreen />);
  await waitFor(() => expect(store().settings?.remindEnabled).toBe(1));
  await fireEvent.changeText(screen.getByLabelText('提前提醒'), '30');
  await act(() => fetchSaaSTokenByTenant(other?.tenantId ?? ''));
  await unmount();
  // After whatever was still to be saved.
  await store().fetchSettings();
  expect(count('/remind')).toBe(1);
});

test('a setting shows what is stored: the last lead time typed, and no failed change', async () => {
  const user = userEvent.setup();
  await render(<AttendanceSettingsScreen />);
  await waitFor(() => expect(store()).toMatchObject({ loading: false, settings: {} }));
  await user.press(screen.getByRole('switch', { name: '上下班提醒' }));
  await waitFor(() => expect(store().settings?.remindEnabled).toBe(1));
  const field = screen.getByLabelText('提前提醒');
  // However slow the machine, no pause lies between two keys.
  jest.useFakeTimers({ doNotFake: ['Date', 'nextTick', 'queueMicrotask', 'setImmediate'] });
  for (const text of ['', '1', '1a2', '120']) await fireEvent.changeText(field, text);
  await act(() => void jest.advanceTimersByTime(500));
  jest.useRealTimers();
  await waitFor(() => expect(store().settings?.remindBeforeMinutes).toBe(120));
  expect(count('/remind')).toBe(2);

  answer('/quick-clock', 200, { code: 500, msg: '系统维护中' });
  await user.press(screen.getByRole('switch', { name: '快捷打卡' }));
  await waitFor(() => expect(showAlert).toHaveBeenCalledWith('提示', '系统维护中'));
  expect(screen.getByRole('switch', { name: '快捷打卡' })).not.toBeChecked();
});

test('settings that an older version stored without a lead time have the usual one', async () => {
  const state = { settings: { remindEnabled: 1, remindBeforeMinutes: null } };
  await StorageUtils.setObject('attendance-storage', { state, version: 0 });
  await useAttendanceStore.persist.rehydrate();
  expect(store().settings).toMatchObject({ remindEnabled: 1, remindBeforeMinutes: 15 });
});

test('a lead time that could not be read is not replaced by the default', async () => {
  jest.spyOn(console, 'error').mockImplementation();
  await attendanceApi.updateRemind(false, 30);
  const mend = answer('/attendance/settings', 500, {});
  await render(<AttendanceSettingsScreen />);
  await waitFor(() => expect([store().loading, count('/settings')]).toEqual([false, 1]));
  const remind = screen.getByRole('switch', { name: '上下班提醒' });
  await userEvent.press(remind);
  await waitFor(() => expect(showAlert).toHaveBeenCalledWith('提示', '更新设置失败'));
  mend();
  await userEvent.press(remind);
  await waitFor(() =>
    expect(store().settings).toMatchObject({ remindEnabled: 1, remindBeforeMinutes: 30 }),
  );
});
