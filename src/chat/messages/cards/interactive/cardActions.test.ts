import { RefusedError } from '../../../../core/errors';
import { showToast } from '../../../../ui';
import { messageApi } from '../../../controller/messageApi';
import { aMessage } from '../../../testMessage';
import { postCardAction } from './cardActions';

jest.mock('../../../../ui', () => ({ showToast: jest.fn() }));

const post = jest.spyOn(messageApi, 'cardAction');
const update = jest.fn();
const TAP = { tag: 'button' };
const aCard = () => aMessage({ type: 'card', serverId: '1234567890123456789' });

beforeEach(() => jest.clearAllMocks());

test('the late reply to an earlier tap doesn’t replace the card of a later one', async () => {
  const message = aCard();
  const late = Promise.withResolvers();
  post.mockReturnValueOnce(late.promise).mockResolvedValueOnce({ card: 'new', cardVersion: 3 });
  const first = postCardAction(message, TAP, update);
  await postCardAction(message, TAP, update);
  late.resolve({ card: 'old', cardVersion: 2 });
  await first;
  expect(update.mock.calls).toEqual([[message.id, { content: 'new', extra: { cardVersion: 3 } }]]);
  expect(post.mock.calls[0]?.[0]).toMatchObject({ messageId: '1234567890123456789' });
});

test.each([
  [new RefusedError('审批已结束'), '审批已结束'],
  [new Error('socket hang up'), '操作失败，请重试'],
])('a post that fails with %s says so and leaves the card', async (error, said) => {
  jest.spyOn(console, 'warn').mockImplementation();
  post.mockRejectedValueOnce(error);
  await postCardAction(aCard(), TAP, update);
  expect(showToast).toHaveBeenCalledWith(said);
  expect(update).not.toHaveBeenCalled();
});
