import { act, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { ForgetCredentials, noteCredentials } from './ForgetCredentials';

const mockLoad = jest.fn(() => {
  throw new Error('no network');
});
jest.mock('../../platform/pages/emptyPage', () => mockLoad());

test('a sign-out whose cleaning does not load leaves the login screen whole', async () => {
  await noteCredentials('https://approval.example/form');
  await render(
    <>
      <ForgetCredentials />
      <Text>登录</Text>
    </>,
  );
  await act(async () => {});
  expect(mockLoad).toHaveBeenCalled();
  expect(screen.getByText('登录')).toBeOnTheScreen();
});
