import { QueryObserver } from '@tanstack/react-query';
import { useAuthStore } from '../../auth/authStore';
import { atCompany } from '../../auth/workspace/currentWorkspace';
import { queryClient } from '../../core/query/queryClient';
import { forgetFormerWorkspace } from './forgetFormerWorkspace';

test('after a switch nothing of the former company is kept, not even a reply that comes late', async () => {
  useAuthStore.setState({ user: { id: '1' }, workspace: atCompany({ tenantId: '1001' }) });
  const end = forgetFormerWorkspace();
  queryClient.setQueryData(['closed screen'], 'former');
  const late = Promise.withResolvers<string>();
  const queryFn = jest.fn().mockReturnValueOnce(late.promise).mockResolvedValue('current');
  const firstShown = Promise.withResolvers<unknown>();
  const close = new QueryObserver(queryClient, { queryKey: ['open screen'], queryFn }).subscribe(
    ({ data }) => data && firstShown.resolve(data),
  );

  useAuthStore.setState({ workspace: atCompany({ tenantId: '1002' }) });
  late.resolve('former');

  expect(await firstShown.promise).toBe('current');
  expect(queryClient.getQueryData(['closed screen'])).toBeUndefined();
  close();
  end();
  queryClient.clear();
});
