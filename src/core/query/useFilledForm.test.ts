import { act, renderHook } from '@testing-library/react-native';
import { useFilledForm } from './useFilledForm';

test('a form follows its record until it is touched, then keeps the copy that filled it', async () => {
  const copy = (version: number) => ({ version, title: `v${version}`, note: `v${version}` });
  const { result, rerender } = await renderHook(
    (latest: ReturnType<typeof copy>) =>
      useFilledForm(latest, ({ title, note }) => ({ title, note })),
    { initialProps: copy(1) },
  );
  await rerender(copy(2));
  await act(() => result.current.change({ title: 'mine' }));
  await rerender(copy(3));
  expect(result.current).toMatchObject({
    source: { version: 2 },
    form: { title: 'mine', note: 'v2' },
  });
});
