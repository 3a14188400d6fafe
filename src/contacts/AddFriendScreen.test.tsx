import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { type FoundUser, friendApi } from '../im/people/friendApi';
import { AddFriendScreen } from './AddFriendScreen';

jest.mock('@react-navigation/native', () => ({ useNavigation: () => ({}) }));
jest.mock('./ApplyDialog', () => ({ ApplyDialog: () => null }));

test('who is found is the one that was searched for last', async () => {
  const answers: Record<string, (user: FoundUser | null) => void> = {};
  jest.spyOn(friendApi, 'searchFriend').mockImplementation(keyword => {
    const { promise, resolve } = Promise.withResolvers<FoundUser | null>();
    answers[keyword] = resolve;
    return promise;
  });
  const user = (username: string) => ({ username, account: username }) as FoundUser;
  await render(<AddFriendScreen />);
  const field = screen.getByPlaceholderText('输入手机号或澄语号搜索');
  for (const account of ['chenjin', 'chenjing']) {
    await fireEvent.changeText(field, account);
    await act(async () => void field.props.onSubmitEditing());
  }
  await act(async () => answers.chenjin?.(user('chenjin')));
  expect(screen.queryByText('chenjin')).toBeNull();
  await act(async () => answers.chenjing?.(user('chenjing')));
  expect(screen.getByText('chenjing')).toBeOnTheScreen();

  await act(async () => void field.props.onSubmitEditing());
  await fireEvent.changeText(field, '');
  await act(async () => answers.chenjing?.(user('chenjing')));
  expect(screen.queryByText('chenjing')).toBeNull();
});
