import { render, screen, userEvent } from '@testing-library/react-native';
import type { ComponentProps } from 'react';
import { Text } from 'react-native';
import type { CodeScanner } from '../../media/scan/CodeScanner';
import { ScanScreen } from './ScanScreen';

type Scanner = ComponentProps<typeof CodeScanner>;

const mockScanner = ({ isOff, right, children }: Scanner) => (
  <>
    {!isOff && <Text>camera</Text>}
    {right}
    {children}
  </>
);
jest.mock('../../media/scan/CodeScanner', () => ({
  CodeScanner: (props: Scanner) => mockScanner(props),
}));
jest.mock('../../media/pick/pick', () => ({ pickPhotos: async () => [] }));
jest.mock('../../im/connection/coordinator', () => ({ useTCPConnection() {} }));
jest.mock('@react-navigation/native', () => ({
  useNavigation: () => ({}),
  useIsFocused: () => true,
  useFocusEffect() {},
}));

test('who brought a code along and picks no picture goes on with the camera', async () => {
  await render(<ScanScreen initialContent="https://elsewhere.example" />);
  expect(screen.getByText('https://elsewhere.example')).toBeVisible();
  expect(screen.queryByText('camera')).toBeNull();
  await userEvent.press(screen.getByRole('button', { name: '从相册选择图片扫码' }));
  expect(screen.queryByText('https://elsewhere.example')).toBeNull();
  expect(screen.getByText('camera')).toBeVisible();
});
