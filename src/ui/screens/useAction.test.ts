import { act, renderHook } from '@testing-library/react-native';
import { useAuthStore } from '../../auth/authStore';
import { InvalidSessionError } from '../../auth/sessionManager';
import { RefusedError } from '../../core/errors';
import { showAlert } from '../../platform/dialogs/alert';
import { showToast } from '../overlays/showToast';
import { useAction } from './useAction';

jest.mock('../../platform/dialogs/alert', () => ({ showAlert: jest.fn() }));
jest.mock('../overlays/showToast', () => ({ showToast: jest.fn() }));
jest.mock('../../core/log');

test('what is disabled is not done', async () => {
  const save = jest.fn();
  const { result } = await renderHook(() =>
    useAction(save, { failure: '保存失败', disabled: true }),
  );
  await act(() => result.current.run());
  expect(save).not.toHaveBeenCalled();
});

test('of a list, each is done once, and none waits for another', async () => {
  const [first, second] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
  const remove = jest.fn((id: 1 | 2) => (id === 1 ? first : second).promise);
  const { result } = await renderHook(() =>
    useAction(remove, { failure: '删除失败', itemOf: id => id }),
  );
  await act(() => void ([1, 2, 2] as const).map(id => result.current.run(id)));
  expect(remove.mock.calls).toEqual([[1], [2]]);
  await act(async () => first.resolve());
  expect(result.current.isBusy).toBe(true);
  await act(async () => second.resolve());
  expect(result.current.isBusy).toBe(false);
});

test('the second of two quick taps spares the row that has come under the finger', async () => {
  const remove = jest.fn(async (_id: number) => {});
  const { result } = await renderHook(() => useAction(remove, { failure: '', takesRow: true }));
  const tap = (id: number) => act(() => result.current.run(id));
  // A busy machine would make two taps of it.
  const clock = jest.spyOn(performance, 'now').mockReturnValue(1000);
  await tap(1);
  await tap(2);
  expect(remove.mock.calls).toEqual([[1]]);
  clock.mockReturnValue(1300);
  await tap(2);
  clock.mockRestore();
  expect(remove.mock.calls).toEqual([[1], [2]]);
});

const lost = new Error('ECONNRESET');

test.each([
  { error: undefined, meanwhile: 'nothing', done: 1, notices: [] },
  { error: undefined, meanwhile: 'closed', done: 0, notices: [] },
  {
    error: new RefusedError('没有权限'),
    meanwhile: 'nothing',
    done: 0,
    notices: [['提示', '没有权限']],
  },
  { error: lost, meanwhile: 'nothing', done: 0, notices: [['提示', '保存失败']] },
  { error: lost, meanwhile: 'closed', done: 0, notices: [['保存失败']] },
  {
    error: lost,
    words: { failureTitle: '发布失败', failure: '请稍后重试' },
    meanwhile: 'closed',
    done: 0,
    notices: [['发布失败：请稍后重试']],
  },
  {
    error: lost,
    words: { failureTitle: '错误' },
    meanwhile: 'closed',
    done: 0,
    notices: [['保存失败']],
  },
  { error: lost, meanwhile: 'signed out', done: 0, notices: [] },
  { error: new InvalidSessionError(), meanwhile: 'signed out', done: 0, notices: [['保存失败']] },
])(
  'pressed twice, ending in $error, meanwhile: $meanwhile',
  async ({ error, words, meanwhile, done, notices }) => {
    jest.clearAllMocks();
    useAuthStore.setState({ user: { id: '1' } });
    const answer = Promise.withResolvers<void>();
    const save = jest.fn(() => answer.promise);
    const onDone = jest.fn();
    const { result, unmount } = await renderHook(() =>
      useAction(save, { failure: '保存失败', ...words, onDone }),
    );
    await act(() => void [result.current.run(), result.current.run()]);
    if (meanwhile !== 'nothing') await unmount();
    if (meanwhile === 'signed out') useAuthStore.setState({ user: null });
    await act(async () => (error ? answer.reject(error) : answer.resolve()));

    expect(save).toHaveBeenCalledTimes(1);
    expect(onDone).toHaveBeenCalledTimes(done);
    const told = [...jest.mocked(showAlert).mock.calls, ...jest.mocked(showToast).mock.calls];
    expect(told).toEqual(notices);
  },
);
