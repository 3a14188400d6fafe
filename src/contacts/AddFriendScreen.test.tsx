import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { type FoundUser, friendApi } from '../im/people/friendApi';
import { showAlert } from '../platform/dialogs/alert';
import { AddFriendScreen } from './AddFriendScreen';

jest.mock('@react-navigation/native', () => ({ useNavigation: () => ({}) }));
jest.mock('../platform/dialogs/alert');
jest.mock('./ApplyDialog', () => ({ ApplyDialog: () => null }));

test('who is found is the one that was searched for last', async () => {
  const answers: Record<string, (user: FoundUser | Promise<never>) => void> = {};
  jest.spyOn(friendApi, 'searchFriend').mockImplementation(keyword => {
    const { promise, resolve } = Promise.withResolvers<FoundUser>();
    answers[keyword] = resolve;
    return promise;
  });
  const user = (username: string) => ({ username, account: username }) as FoundUser;
  await render(<AddFriendScreen />);
  const field = screen.getByPlaceholderText('输入手机号或澄语号搜索');
  for (const account of ['chen', 'chenjin', 'chenjing']) {
    await fireEvent.changeText(field, account);
    await act(async () => void field.props.onSubmitEditing());
  }
  await act(async () => answers.chenjin?.(user('chenjin')));
  expect(screen.queryByText('chenjin')).toBeNull();
  await act(async () => answers.chenjing?.(user('chenjing')));
  await act(async () => answers.chen?.(Promise.reject(new Error('too late'))));
  expect(screen.getByText('chenjing')).toBeOnTheScreen();
  expect(showAlert).not.toHaveBeenCalled();

  await act(async () => void field.props.onSubmitEditing());
  await fireEvent.changeText(field, '');
  await act(async () => answers.chenjing?.(user('chenjing')));
  expect(screen.queryByText('chenjing')).toBeNull();
});
