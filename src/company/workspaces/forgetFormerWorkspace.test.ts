import { QueryObserver } from '@tanstack/react-query';
import { useAuthStore } from '../../auth/authStore';
import { queryClient } from '../../core/query/queryClient';
import { forgetFormerWorkspace } from './forgetFormerWorkspace';

test('after a switch nothing of the former company is kept, not even a reply that comes late', async () => {
  useAuthStore.setState({ user: { id: '1' }, tenantId: '1001' });
  const end = forgetFormerWorkspace();
  queryClient.setQueryData(['closed screen'], 'former');
  const late = Promise.withResolvers<string>();
  const queryFn = jest.fn().mockReturnValueOnce(late.promise).mockResolvedValue('current');
  const shown: unknown[] = [];
  const close = new QueryObserver(queryClient, { queryKey: ['open screen'], queryFn }).subscribe(
    ({ data }) => data && shown.push(data),
  );

  useAuthStore.setState({ tenantId: '1002' });
  late.resolve('former');
  await new Promise(resolve => setTimeout(resolve, 50));

  expect(queryClient.getQueryData(['closed screen'])).toBeUndefined();
  expect(shown).toEqual(['current']);
  close();
  end();
  queryClient.clear();
});
