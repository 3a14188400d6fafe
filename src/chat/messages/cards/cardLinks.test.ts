import { useAuthStore } from '../../../auth/authStore';
import { flowableHttp } from '../../../auth/http/flowableHttp';
import { http } from '../../../auth/http/http';
import { atCompany } from '../../../auth/workspace/currentWorkspace';
import * as workspaces from '../../../auth/workspace/workspace';
import { getCurrentConfig } from '../../../core/config';
import { readApprovalCard } from '../../../core/messages/cards';
import { setNavigationRef } from '../../../core/navigation/navigation';
import { showAlert } from '../../../platform/dialogs/alert';
import { openApproval, openInvitation } from './cardLinks';

jest.mock('../../../platform/dialogs/alert', () => ({ showAlert: jest.fn() }));

const OWN = `${getCurrentConfig().approvalUrl}/p`;
const OTHER = 'https://evil.example/p';
const navigate = jest.fn();
const CHAT = { key: 'chat', name: 'ChatRoom' };
let route = CHAT;
const mint = jest.spyOn(flowableHttp, 'post').mockResolvedValue({ code: 'c/1' });
const workAt = (saasToken: string) =>
  useAuthStore.setState({ workspace: atCompany({ saasToken, tenantId: '7' }) });
// The one that is held may have ended in the night.
jest.spyOn(workspaces, 'renewSaaSToken').mockImplementation(async () => {
  workAt('t+1');
  return true;
});
jest.spyOn(workspaces, 'refreshCompanies').mockResolvedValue();

beforeEach(() => {
  jest.clearAllMocks();
  route = CHAT;
  setNavigationRef({
    isReady: () => true,
    getCurrentRoute: () => route,
    getRootState: jest.fn(),
    navigate,
  });
  workAt('yesterday');
  useAuthStore.setState({ user: { id: '1', username: 'u 1', phone: '138' } });
});

const link = (terminal: string, url: string) => ({ terminal, url });

test.each([
  [
    { tenantId: 7, urls: [link('fallback', OWN), link('mobile', `${OWN}?id=1`)] },
    { url: `${OWN}?id=1&token=t%2B1&tenantId=7`, saasToken: 't+1', tenantId: '7' },
    0,
  ],
  [{ urls: [link('fallback', OWN)] }, { url: `${OWN}?code=c%2F1` }, 1],
  [{ url: OWN }, { url: OWN }, 0],
  [{ urls: [link('mobile', OTHER)] }, { url: OTHER }, 0],
  [{ urls: [link('fallback', OTHER)] }, { url: OTHER }, 0],
])('the approval %j opens %j', async (extra, opened, codes) => {
  await openApproval(readApprovalCard(extra));
  expect(navigate.mock.calls).toEqual([['WebView', opened]]);
  expect(mint).toHaveBeenCalledTimes(codes);
});

test('an approval of another company opens nothing', () => {
  void openApproval(readApprovalCard({ tenantId: '8', urls: [link('mobile', OWN)] }));
  expect(jest.mocked(showAlert).mock.calls[0]?.[0]).toBe('企业不匹配');
  expect(navigate).not.toHaveBeenCalled();
});

test.each([
  [`${OWN}?a=1`, `${OWN}?a=1&veyUserId=u%201&phone=138&inviteToken=k`],
  [`${OWN}?a=1#/join`, `${OWN}?a=1#/join?veyUserId=u%201&phone=138&inviteToken=k`],
  [OTHER, OTHER],
])('the invitation %s opens %s', async (given, url) => {
  jest.spyOn(http, 'post').mockResolvedValue('k');
  await openInvitation(given);
  expect(navigate.mock.calls).toEqual([['WebView', { url }]]);
});

test('neither opens above another chat that was opened meanwhile', async () => {
  const goOn = async () => {
    route = { key: 'other chat', name: 'ChatRoom' };
    return { code: 'c' };
  };
  const approval = readApprovalCard({ urls: [link('fallback', OWN)] });
  mint.mockImplementationOnce(goOn);
  await openApproval(approval);
  route = CHAT;
  workAt('');
  jest.spyOn(workspaces, 'fetchSaaSToken').mockImplementation(async () => {
    workAt('late');
    await goOn();
  });
  await openApproval(approval);
  route = CHAT;
  jest.spyOn(http, 'post').mockImplementation(goOn);
  await openInvitation(OWN);
  expect(navigate).not.toHaveBeenCalled();
});
