import { setImmediate as pause } from 'node:timers/promises';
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

test('a button doesn’t overtake what was typed before it, and its card is the one that stays', async () => {
  const message = aCard();
  const late = Promise.withResolvers();
  post.mockReturnValueOnce(late.promise).mockResolvedValueOnce({ card: 'new', cardVersion: 3 });
  void postCardAction(message, { tag: 'input', value: '不吃辣' }, update);
  const tapped = postCardAction(message, TAP, update);
  await pause();
  expect(post.mock.calls).toMatchObject([[{ messageId: '1234567890123456789', value: '不吃辣' }]]);
  late.resolve({ card: 'old', cardVersion: 2 });
  await tapped;
  expect(update).toHaveBeenLastCalledWith(message.id, {
    content: 'new',
    extra: { cardVersion: 3 },
  });
});

test.each([
  ['got lost', new Error('socket hang up')],
  ['was refused', new RefusedError('系统繁忙')],
])('a form is not handed in without a text that %s', async (_, error) => {
  jest.spyOn(console, 'warn').mockImplementation();
  post.mockRejectedValueOnce(error).mockRejectedValueOnce(error).mockResolvedValue(null);
  const message = aCard();
  const typed = { tag: 'input', elementId: 'remark', value: '不吃辣' };
  void postCardAction(message, typed, update);
  await postCardAction(message, TAP, update);
  expect(post.mock.calls).toMatchObject([[typed], [typed]]);

  const rewritten = { ...typed, value: '不吃香菜' };
  void postCardAction(message, rewritten, update);
  await postCardAction(message, TAP, update);
  expect(post.mock.calls.slice(2)).toMatchObject([[rewritten], [TAP]]);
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
