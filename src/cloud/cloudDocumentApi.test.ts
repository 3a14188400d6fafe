import { useAuthStore } from '../auth/authStore';
import { authSessionManager } from '../auth/sessionManager';
import { atCompany } from '../auth/workspace/currentWorkspace';
import { cloudDocumentApi } from './cloudDocumentApi';

test('a request stays with the tenant and in the path that it was made for', async () => {
  const fetched = jest
    .spyOn(globalThis, 'fetch')
    .mockResolvedValue(Response.json({ code: '000000', value: null }));
  jest.spyOn(authSessionManager, 'getValidAccessToken').mockResolvedValue('token');
  useAuthStore.setState({ workspace: atCompany({ tenantId: '1001' }) });
  const asked = cloudDocumentApi.deleteNode('../../organization?id=5');
  useAuthStore.setState({ workspace: atCompany({ tenantId: '1002' }) });
  await asked;
  expect(fetched).toHaveBeenCalledWith(
    expect.stringMatching(
      /nodes\/\.\.%2F\.\.%2Forganization%3Fid%3D5\/delete\?confirmNonEmpty=false$/,
    ),
    expect.objectContaining({ headers: expect.objectContaining({ 'X-Tenant-Id': '1001' }) }),
  );
});
