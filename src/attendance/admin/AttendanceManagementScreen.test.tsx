import { QueryClientProvider } from '@tanstack/react-query';
import { render, screen, userEvent, waitFor } from '@testing-library/react-native';
import { type Service, startService } from '../../../server/service';
import { signIn } from '../../../test/phone';
import { useAuthStore } from '../../auth/authStore';
import { normalizeSession } from '../../auth/signInReply';
import { ensureSaasToken } from '../../auth/workspace/saasSession';
import { queryClient } from '../../core/query/queryClient';
import { environment } from '../../platform/system/environment';
import { attendanceApi } from '../attendanceApi';
import { AttendanceManagementScreen } from './AttendanceManagementScreen';

jest.mock('@react-navigation/native', () => ({ useNavigation: () => ({}), useFocusEffect() {} }));

let service: Service;

beforeAll(async () => {
  for (const level of ['debug', 'warn', 'error'] as const) {
    jest.spyOn(console, level).mockImplementation();
  }
  service = await startService({ seed: 'people' });
  Object.assign(environment, service.settings);
  const id = service.context.accounts.byPhone('13800000001')?.id ?? '';
  const session = normalizeSession(await signIn('13800000001'), Date.now());
  useAuthStore.getState().setSession({ id, username: id }, session);
  await ensureSaasToken();
});
afterAll(async () => {
  queryClient.clear();
  await service.stop();
});

const open = () =>
  render(
    <QueryClientProvider client={queryClient}>
      <AttendanceManagementScreen />
    </QueryClientProvider>,
  );

test('switching a group off, or editing it, leaves what a colleague has changed meanwhile', async () => {
  const rename = async (name: string) => {
    const [group] = await attendanceApi.getAdminGroups();
    if (group) await attendanceApi.updateAdminGroup(group.id, { ...group, name });
  };
  await open();
  const toggle = await screen.findByRole('switch', { name: '总部考勤组' });
  await rename('上海考勤组');
  // Nothing is saved from an old copy when the newest can't be read.
  jest.spyOn(attendanceApi, 'getAdminGroups').mockRejectedValueOnce(new Error('offline'));
  await userEvent.press(toggle);
  await waitFor(() => expect(toggle).toBeChecked());
  await userEvent.press(toggle);
  await screen.findByRole('switch', { name: '上海考勤组', checked: false });

  await userEvent.press(screen.getByRole('button', { name: '编辑' }));
  await rename('华东考勤组');
  const lateGrace = screen.getByLabelText('迟到宽限');
  await userEvent.clear(lateGrace);
  await userEvent.type(lateGrace, '12');
  await userEvent.press(screen.getByRole('button', { name: '保存考勤组' }));
  await screen.findByText(/迟到 12 分钟/);
  expect(screen.getByRole('switch', { name: '华东考勤组' })).toBeOnTheScreen();
});

test('saving the rule or the ways to clock leaves what a colleague has changed meanwhile', async () => {
  const [{ id: groupId = '' } = {}] = await attendanceApi.getAdminGroups();
  const [rule, config] = await Promise.all([
    attendanceApi.getAdminRule(groupId),
    attendanceApi.getAdminClockConfig(groupId),
  ]);
  await open();
  await userEvent.press(await screen.findByRole('button', { name: '规则设置' }));
  await screen.findByRole('button', { name: '保存考勤规则', disabled: false });
  await attendanceApi.saveAdminRule({
    ...rule,
    groupId,
    checkInTime: '08:30',
    workDays: '2,3,4,5,6',
  });
  await attendanceApi.saveAdminClockConfig({
    ...config,
    groupId,
    locationRange: 300,
    clockMethod: 1,
  });

  await userEvent.press(screen.getByRole('tab', { name: '打卡方式' }));
  await userEvent.press(screen.getByRole('switch', { name: '允许外勤打卡' }));
  await userEvent.press(screen.getByRole('checkbox', { name: '考勤机' }));
  await userEvent.press(screen.getByRole('button', { name: '保存打卡配置' }));
  await waitFor(async () =>
    expect(await attendanceApi.getAdminClockConfig(groupId)).toMatchObject({
      locationRange: 300,
      clockMethod: 1 + 4,
      allowRemoteClock: 1 - config.allowRemoteClock,
    }),
  );
  await waitFor(() => expect(screen.getByRole('button', { name: '保存打卡配置' })).not.toBeBusy());
  await attendanceApi.saveAdminClockConfig({ ...config, groupId, clockMethod: 1 });
  await userEvent.press(screen.getByRole('checkbox', { name: 'WiFi打卡' }));
  await userEvent.press(screen.getByRole('button', { name: '保存打卡配置' }));
  await waitFor(async () =>
    expect(await attendanceApi.getAdminClockConfig(groupId)).toMatchObject({
      clockMethod: 1 + 2,
      allowRemoteClock: config.allowRemoteClock,
    }),
  );
  await userEvent.press(screen.getByRole('tab', { name: '考勤规则' }));
  await userEvent.press(screen.getByRole('switch', { name: '跨天班次' }));
  await userEvent.press(screen.getByRole('checkbox', { name: '周日' }));
  await userEvent.press(screen.getByRole('button', { name: '保存考勤规则' }));
  await waitFor(async () =>
    expect(await attendanceApi.getAdminRule(groupId)).toMatchObject({
      checkInTime: '08:30',
      workDays: '2,3,4,5,6,7',
      isNextDay: 1,
    }),
  );
});

test('whoever chooses a working day of their own has chosen that people clock on it', async () => {
  await open();
  const press = async (role: 'button' | 'tab' | 'radio', name: string) =>
    userEvent.press(await screen.findByRole(role, { name }));
  await press('button', '规则设置');
  await press('tab', '特殊日期');
  await press('button', '新增特殊日期');
  const needsClock = async (type: string) => {
    await press('button', '特殊日期类型');
    await press('radio', type);
    return screen.getByRole('switch', { name: '特殊日期需要打卡' }).props.accessibilityState
      .checked;
  };
  expect(await needsClock('自定义工作日')).toBe(true);
  expect(await needsClock('自定义休息日')).toBe(false);
});

test('members can also be added to a group of a thousand', async () => {
  const [candidate] = await attendanceApi.getAdminUnassignedUsers([]);
  const ids = Array.from({ length: 1000 }, (_, index) =>
    String(1_000_000_000_000_000_000n + BigInt(index)),
  );
  expect(await attendanceApi.getAdminUnassignedUsers(ids)).toContainEqual(candidate);
});

test('a switch shows what is stored, also when the list does not come at the first try', async () => {
  await open();
  const toggle = await screen.findByRole('switch');
  const { updateAdminGroup } = attendanceApi;
  jest.spyOn(attendanceApi, 'updateAdminGroup').mockImplementationOnce((...change) => {
    jest.spyOn(attendanceApi, 'getAdminGroups').mockRejectedValueOnce(new Error('offline'));
    return updateAdminGroup(...change);
  });
  const isOn = toggle.props.accessibilityState.checked;
  await userEvent.press(toggle);
  await screen.findByRole('switch', { checked: !isOn });
});

test('a special date that is stored shows, also when its form was left or the list fails at first', async () => {
  await open();
  const press = async (role: 'button' | 'tab', name: string) =>
    userEvent.press(await screen.findByRole(role, { name }));
  const fill = async (name: string) => {
    await press('button', '新增特殊日期');
    await press('button', '特殊日期');
    await press('button', '确定');
    await userEvent.type(screen.getByLabelText('特殊日期名称'), name);
  };
  await press('button', '规则设置');
  await press('tab', '特殊日期');

  const { saveAdminSpecialDates } = attendanceApi;
  const saving = jest.spyOn(attendanceApi, 'saveAdminSpecialDates');
  const answer = Promise.withResolvers<void>();
  saving.mockImplementationOnce(dates => answer.promise.then(() => saveAdminSpecialDates(dates)));
  await fill('周年庆');
  await press('button', '保存特殊日期');
  await press('button', '取消特殊日期编辑');
  answer.resolve();
  await screen.findByText(/周年庆$/);

  saving.mockImplementationOnce(dates => {
    jest.spyOn(attendanceApi, 'getAdminSpecialDates').mockRejectedValueOnce(new Error('offline'));
    return saveAdminSpecialDates(dates);
  });
  await fill('司庆');
  await press('button', '保存特殊日期');
  await screen.findByText(/司庆$/);
});
