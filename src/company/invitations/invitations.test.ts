import { useAuthStore } from '../../auth/authStore';
import { RefusedError } from '../../core/errors';
import { sendMessage } from '../../im/messages/sendMessage';
import { companyApi } from '../companyApi';
import { describeFailures, inviteAsCustomers, inviteToCompany } from './invitations';

jest.mock('../../im/messages/sendMessage', () => ({ sendMessage: jest.fn() }));
const send = sendMessage as jest.Mock;

beforeEach(() => {
  send.mockReset();
  useAuthStore.setState({ user: { id: '9', username: '1', nickname: '张伟' } });
});

test('a refused invitation holds up neither the next one nor sends a card', async () => {
  jest
    .spyOn(companyApi, 'createInvitation')
    .mockResolvedValueOnce({ invitationUrl: 'https://a.example/1' })
    .mockRejectedValueOnce(new RefusedError('对方已是该企业的成员'))
    .mockResolvedValueOnce({ invitationUrl: '' });
  send.mockReturnValue({ accepted: new Promise(() => {}) });

  const { sent, failures } = await inviteToCompany({ id: '5', name: '云帆' }, ['2', '3', '4']);

  expect(sent).toBe(2);
  expect(describeFailures(failures)).toBe('1 位好友邀请发送失败\n对方已是该企业的成员');
  const card = { customType: 4, title: '企业邀请', content: '张伟 邀请你加入 云帆' };
  expect(send.mock.calls.map(([peer, { extra }]) => [peer.id, extra])).toStrictEqual([
    ['2', { ...card, link: { text: '查看详情', url: 'https://a.example/1' } }],
    ['4', card],
  ]);
});

test('a customer counts as invited only when the server took the card', async () => {
  send.mockImplementation(({ id }) => ({
    accepted: id === '2' ? Promise.reject(new Error('no answer')) : Promise.resolve(),
  }));
  const { sent, failures } = await inviteAsCustomers({ id: '1001', companyName: '' }, ['2', '3']);
  expect([sent, describeFailures(failures)]).toEqual([1, '1 位好友邀请发送失败']);
});
