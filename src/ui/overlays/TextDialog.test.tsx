import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { FADE } from '../../../test/doubles/iPhoneModal';
import { coverDialogs } from '../../platform/dialogs/turns';
import { TextDialog } from './TextDialog';

jest.mock('react-native/Libraries/Modal/Modal', () => require('../../../test/doubles/iPhoneModal'));

const dialog = (visible: boolean) => (
  <TextDialog
    visible={visible}
    title="备注名"
    placeholder="输入备注名"
    initialText="李娜"
    onClose={() => {}}
    onSubmit={() => {}}
  />
);
const pass = () => act(() => jest.advanceTimersByTimeAsync(4 * FADE));

test("what was typed outlasts a call on an iPhone, not the dialog's end", async () => {
  jest.useFakeTimers();
  await render(dialog(true));
  await pass();
  await fireEvent.changeText(screen.getByLabelText('输入备注名'), '娜娜');

  const uncover = await act(coverDialogs);
  await pass();
  expect(screen.queryByLabelText('输入备注名')).toBeNull();
  uncover();
  await pass();
  expect(screen.getByLabelText('输入备注名').props.value).toBe('娜娜');

  for (const visible of [false, true]) {
    await screen.rerender(dialog(visible));
    await pass();
  }
  expect(screen.getByLabelText('输入备注名').props.value).toBe('李娜');
});
