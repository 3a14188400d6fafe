import { act, renderHook } from '@testing-library/react-native';
import { RefusedError } from '../../core/errors';
import { showAlert } from '../../platform/dialogs/alert';
import { useAction } from './useAction';

jest.mock('../../platform/dialogs/alert', () => ({ showAlert: jest.fn() }));
jest.mock('../../core/log');

test('what is disabled is not done', async () => {
  const save = jest.fn();
  const { result } = await renderHook(() =>
    useAction(save, { failure: '保存失败', disabled: true }),
  );
  await act(() => result.current.run());
  expect(save).not.toHaveBeenCalled();
});

test.each([
  { error: undefined, isClosed: false, done: 1, alerts: [] },
  { error: undefined, isClosed: true, done: 0, alerts: [] },
  { error: new RefusedError('没有权限'), isClosed: false, done: 0, alerts: [['提示', '没有权限']] },
  { error: new Error('ECONNRESET'), isClosed: false, done: 0, alerts: [['提示', '保存失败']] },
  { error: new Error('ECONNRESET'), isClosed: true, done: 0, alerts: [] },
])(
  'pressed twice, ending in $error, closed: $isClosed',
  async ({ error, isClosed, done, alerts }) => {
    jest.mocked(showAlert).mockClear();
    const answer = Promise.withResolvers<void>();
    const save = jest.fn(() => answer.promise);
    const onDone = jest.fn();
    const { result, unmount } = await renderHook(() =>
      useAction(save, { failure: '保存失败', onDone }),
    );
    await act(() => void [result.current.run(), result.current.run()]);
    if (isClosed) await unmount();
    await act(async () => (error ? answer.reject(error) : answer.resolve()));

    expect(save).toHaveBeenCalledTimes(1);
    expect(onDone).toHaveBeenCalledTimes(done);
    expect(jest.mocked(showAlert).mock.calls).toEqual(alerts);
  },
);
