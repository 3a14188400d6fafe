import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, render, screen, userEvent, waitFor } from '@testing-library/react-native';
import { setActivity } from '../../../../test/doubles/activity';
import { useAuthStore } from '../../../auth/authStore';
import { http } from '../../../auth/http/http';
import { RefusedError } from '../../../core/errors';
import { CustomMsgType, type MessageExtra } from '../../../core/messages/kinds';
import { useCsStore } from '../../../im/customerService/csStore';
import { showAlert } from '../../../platform/dialogs/alert';
import type { DisplayMessage } from '../../displayMessage';
import { aMessage } from '../../testMessage';
import { BubbleFrame } from '../bubble/BubbleFrame';

jest.mock('../../../platform/dialogs/alert', () => ({ showAlert: jest.fn() }));
jest.mock('../../../platform/system/activity', () => require('../../../../test/doubles/activity'));

const [get, post] = [jest.spyOn(http, 'get'), jest.spyOn(http, 'post')];
const aCard = (extra: MessageExtra) => aMessage({ type: 'custom', content: '摘要', extra });
const button = (name: string) => screen.getByRole('button', { name });

function show(message: DisplayMessage) {
  const forever = { gcTime: Number.POSITIVE_INFINITY };
  const client = new QueryClient({ defaultOptions: { queries: forever, mutations: forever } });
  return render(
    <QueryClientProvider client={client}>
      <BubbleFrame message={message} isHighlighted={false} />
    </QueryClientProvider>,
  );
}

beforeEach(() => {
  jest.resetAllMocks();
  useCsStore.setState(useCsStore.getInitialState());
});

test.each([[{}], [[null, 5]], ['../x'], [1e300]])(
  'every card bears %j in all its fields',
  async wrong => {
    const failures = jest.spyOn(console, 'error');
    const names = `title content status urls items link price image remindAt sourceContent attendees
    startsAt timezone csSessionId nickname avatar callType inviterNickname`.split(/\s+/);
    for (const customType of Object.values(CustomMsgType)) {
      await show(aCard({ ...Object.fromEntries(names.map(name => [name, wrong])), customType }));
      await screen.unmount();
    }
    expect(failures).not.toHaveBeenCalled();
    expect(get).not.toHaveBeenCalled();
  },
);

describe('a rating that the server refuses', () => {
  async function rate(ratingThere: number | undefined) {
    get
      .mockResolvedValueOnce({ sessionId: 9 })
      .mockResolvedValue({ sessionId: 9, rating: ratingThere });
    post.mockRejectedValue(new RefusedError('会话未结束'));
    await show(aCard({ customType: CustomMsgType.CS_EVALUATE_CARD, csSessionId: 9 }));
    await waitFor(() => expect(button('评分 5 星')).toBeEnabled());
    await userEvent.press(button('评分 5 星'));
  }

  test('gives way to the one that was given before', async () => {
    await rate(3);
    await screen.findByText('感谢您的评价');
    expect(useCsStore.getState().ratings).toEqual({ 9: 3 });
  });

  test('is no reason for thanks when there is none', async () => {
    jest.spyOn(console, 'warn').mockImplementation();
    await rate(undefined);
    await waitFor(() => expect(showAlert).toHaveBeenCalledWith('评价失败', '会话未结束'));
    await waitFor(() => expect(button('评分 5 星')).toBeEnabled());
    expect(screen.queryByText('感谢您的评价')).toBeNull();
  });
});

test('in a chat that is left open overnight, a meeting of tomorrow becomes one of today', async () => {
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.parse('2025-03-05T12:00Z'));
  const meeting = { startsAt: '2025-03-06T01:00Z', timezone: 'Asia/Shanghai' };
  await show(aCard({ customType: CustomMsgType.MEETING_CARD, ...meeting }));
  screen.getByText('3月6日 周四 (明天) 09:00');
  clock.mockReturnValue(Date.parse('2025-03-06T00:00Z'));
  await act(() => {
    setActivity('background');
    setActivity('active');
  });
  screen.getByText('3月6日 周四 (今天) 09:00');
});

test('an invitation to become a customer gets one answer', async () => {
  const reply = Promise.withResolvers();
  post.mockReturnValue(reply.promise);
  await show(aCard({ customType: CustomMsgType.CUSTOMER_INVITE_CARD, inviterId: '1', orgId: '2' }));
  await userEvent.press(button('同意'));
  await userEvent.press(button('拒绝'));
  reply.resolve(null);
  await screen.findByText('已处理');
  expect(post.mock.calls.map(([path]) => path)).toEqual(['/friend/acceptCustomerInvite']);
});

test('an approval is called by its title, and what else it says is read after that', async () => {
  const said = { title: '请假', applicant: '张伟', status: 1 };
  await show(aCard({ customType: CustomMsgType.APPROVAL_CARD, ...said }));
  expect(button('请假')).toHaveProp('accessibilityHint', '申请人张伟，状态已通过');
});

test('who has sent an invitation does not answer it', async () => {
  useAuthStore.setState({ user: { id: '1' } });
  await show(aCard({ customType: CustomMsgType.CUSTOMER_INVITE_CARD, inviterId: '1', orgId: '2' }));
  await userEvent.press(button('拒绝'));
  expect(showAlert).toHaveBeenCalledWith('提示', '这是你发出的邀请，由对方选择是否同意');
  expect(post).not.toHaveBeenCalled();
  useAuthStore.setState({ user: null });
});

test('an option is not marked while its question is unanswered', async () => {
  const elements = [{ tag: 'select_static', options: ['删除'], confirm: {} }];
  await show(aMessage({ type: 'card', content: JSON.stringify({ body: { elements } }) }));
  await userEvent.press(button('删除'));
  expect(button('删除')).not.toBeSelected();
  jest.mocked(showAlert).mock.lastCall?.[2]?.at(-1)?.onPress?.();
  await waitFor(() => expect(button('删除')).toBeSelected());
});
