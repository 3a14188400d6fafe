import { act, render, screen, userEvent } from '@testing-library/react-native';
import { setActivity } from '../../../../test/doubles/activity';
import { readPost } from '../../../im/circle/records';
import type { PostActions } from '../postActions';
import { CirclePostCard } from './CirclePostCard';

jest.mock('@react-navigation/native', () => ({ useIsFocused: () => true }));
jest.mock('../../../platform/system/activity', () => require('../../../../test/doubles/activity'));

test('a post’s time names its day, also once that is over, and its year', async () => {
  const clock = jest.spyOn(Date, 'now').mockReturnValue(new Date(2026, 11, 27, 12).getTime());
  const post = readPost({ createdAt: new Date(2026, 11, 27, 11, 45).getTime() });
  const actions = {} as PostActions;
  await render(<CirclePostCard post={post} {...actions} />);
  screen.getByText('11:45');
  for (const [now, label] of [
    [new Date(2026, 11, 28, 8), '昨天 11:45'],
    [new Date(2028, 0, 3), '2026-12-27 11:45'],
  ] as const) {
    clock.mockReturnValue(now.getTime());
    await act(async () => {
      setActivity('background');
      setActivity('active');
    });
    screen.getByText(label);
  }
});

test('a post of 2019 has its time', async () => {
  await render(
    <CirclePostCard
      post={readPost({ createdAt: '2019-05-01 08:00:00' })}
      {...({} as PostActions)}
    />,
  );
  screen.getByText(/^2019-/);
});

test('what is written while a comment is on its way doesn’t vanish with it', async () => {
  const sending = Promise.withResolvers<void>();
  const actions = { ...({} as PostActions), onComment: () => sending.promise };
  await render(<CirclePostCard {...actions} post={readPost({})} />);
  const user = userEvent.setup();
  await user.press(screen.getByRole('button', { name: '评论' }));
  await user.type(screen.getByLabelText('评论内容'), '好看', { submitEditing: true });
  await user.type(screen.getByLabelText('评论内容'), '，在哪里？');
  expect(screen.getByLabelText('评论内容')).toHaveDisplayValue('好看');
  await act(async () => sending.resolve());
  expect(screen.queryByLabelText('评论内容')).toBeNull();
});
