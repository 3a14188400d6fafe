import { QueryClientProvider } from '@tanstack/react-query';
import { render, screen, userEvent } from '@testing-library/react-native';
import { type Service, startService } from '../../../server/service';
import { signIn } from '../../../test/phone';
import { useAuthStore } from '../../auth/authStore';
import { normalizeSession } from '../../auth/signInReply';
import { ensureSaasToken } from '../../auth/workspace/saasSession';
import { queryClient } from '../../core/query/queryClient';
import { environment } from '../../platform/system/environment';
import { attendanceApi } from '../attendanceApi';
import { AttendanceManagementScreen } from './AttendanceManagementScreen';

jest.mock('@react-navigation/native', () => ({ useNavigation: () => ({}) }));

let service: Service;

beforeAll(async () => {
  for (const level of ['debug', 'error'] as const) jest.spyOn(console, level).mockImplementation();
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

test('switching a group off leaves what a colleague has changed meanwhile', async () => {
  await render(
    <QueryClientProvider client={queryClient}>
      <AttendanceManagementScreen />
    </QueryClientProvider>,
  );
  const toggle = await screen.findByRole('switch', { name: '总部考勤组' });
  const [group] = await attendanceApi.getAdminGroups();
  if (group) await attendanceApi.updateAdminGroup(group.id, { ...group, name: '上海考勤组' });
  await userEvent.press(toggle);
  await screen.findByRole('switch', { name: '上海考勤组', checked: false });
});
