import { act, render, screen, userEvent } from '@testing-library/react-native';
import { Text } from 'react-native';
import { setActivity } from '../../../test/doubles/activity';
import { permissions } from '../../core/device/permissions';
import { CodeScanner } from './CodeScanner';

jest.mock('@react-navigation/native', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
}));
jest.mock('../../platform/system/activity', () => require('../../../test/doubles/activity'));
const mockCamera = () => <Text>camera</Text>;
jest.mock('../../platform/recognition/codeReader', () => ({ CodeCamera: () => mockCamera() }));
jest.mock('../../core/device/permissions', () => ({
  permissions: { request: async () => 'denied', check: jest.fn(), openSettings: jest.fn() },
}));

test('who refused the camera is led to the settings, and scans when they come back', async () => {
  await render(<CodeScanner onCode={() => {}} />);
  jest.mocked(permissions.openSettings)?.mockResolvedValue();
  await userEvent.press(await screen.findByRole('link', { name: '去设置' }));
  expect(permissions.openSettings).toHaveBeenCalledTimes(1);
  expect(screen.queryByText('camera')).toBeNull();

  jest.mocked(permissions.check).mockResolvedValue(true);
  await act(async () => setActivity('background'));
  await act(async () => setActivity('active'));
  expect(await screen.findByText('camera')).toBeVisible();
});
