import { act, render, screen, userEvent } from '@testing-library/react-native';
import { showAlert } from '../platform/dialogs/alert';
import { ApplyDialog } from './ApplyDialog';
import { sendApplication } from './application';

jest.mock('../im/connection/coordinator', () => ({ useTCPConnection() {} }));
jest.mock('../platform/dialogs/alert', () => ({ showAlert: jest.fn() }));
jest.mock('./application', () => ({ sendApplication: jest.fn() }));

test('the next person is asked too while the answer about the last one is on its way', async () => {
  const answer = Promise.withResolvers<void>();
  jest.mocked(sendApplication).mockReturnValue(answer.promise);
  const onClose = jest.fn();
  const dialogFor = (userId: string) => (
    <ApplyDialog visible person={{ userId, name: userId }} onClose={onClose} />
  );
  await render(dialogFor('chenjin'));
  await userEvent.press(screen.getByRole('button', { name: '发送' }));
  await screen.rerender(dialogFor('chenjing'));
  await act(async () => answer.resolve());
  expect(onClose).not.toHaveBeenCalled();
  expect(showAlert).not.toHaveBeenCalled();

  await userEvent.press(screen.getByRole('button', { name: '发送' }));
  expect(jest.mocked(sendApplication).mock.calls.map(([userId]) => userId)).toEqual([
    'chenjin',
    'chenjing',
  ]);
  expect(onClose).toHaveBeenCalledTimes(1);
});
