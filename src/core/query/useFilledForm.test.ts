import { act, renderHook } from '@testing-library/react-native';
import { RefusedError } from '../errors';
import { useFilledForm } from './useFilledForm';

const copy = (version: number, title = `v${version}`) => ({ version, title, note: `v${version}` });
const open = () =>
  renderHook(
    (latest: ReturnType<typeof copy>) =>
      useFilledForm(latest, ({ title, note }) => ({ title, note })),
    { initialProps: copy(1) },
  );

test('a form follows its record until it is touched, then keeps the copy that filled it', async () => {
  const { result, rerender } = await open();
  await rerender(copy(2));
  await act(() => result.current.change({ title: 'mine' }));
  await rerender(copy(3));
  expect(result.current).toMatchObject({
    source: { version: 2 },
    form: { title: 'mine', note: 'v2' },
  });
});

test.each([
  ['the same field', new RefusedError('too late'), copy(2), 'v2', ['title：v2']],
  ['another field', new RefusedError('too late'), copy(2, 'v1'), 'v2', []],
  ['it behind a broken line', new Error('offline'), copy(2), 'v1', []],
])(
  'when somebody was quicker to change %s, the next attempt saves what is known of both',
  async (_, failure, newest, note, replaced) => {
    const { result } = await open();
    await act(() => result.current.change({ title: 'mine' }));
    await act(() =>
      expect(
        result.current.save(
          () => Promise.reject(failure),
          async () => ({ data: newest }),
        ),
      ).rejects.toBe(failure),
    );
    expect(result.current.form).toEqual({ title: 'mine', note });
    // What stands in the form by now has been seen.
    await act(() => result.current.change({ note: 'mine, too' }));
    expect(result.current.overwritten(form => form)).toEqual(replaced);
  },
);

test('a save of which only the reply was lost is done at the next attempt', async () => {
  const { result } = await open();
  await act(() => result.current.change({ title: 'mine' }));
  const save = (newest: ReturnType<typeof copy>) =>
    result.current.save(
      () => Promise.reject(new RefusedError('too late')),
      async () => ({ data: newest }),
    );
  await act(() => expect(save(copy(2, 'mine'))).resolves.toBeUndefined());
});
