import { resolveSessionDisplay } from './sessionDisplay';
import { getSwipeTarget, resolveSwipeDirection } from './swipe';

describe('the name of a conversation', () => {
  const friends = [
    {
      id: '1',
      userId: '100',
      name: '李娜',
      nickname: '娜娜',
      status: 'normal' as const,
      starMark: 0,
    },
  ];
  const nobody = { remark: '', nickname: '', avatar: '', group_id: null };
  test.each([
    ['its own', { ...nobody, friend_id: '100', nickname: '李设计' }, '李设计'],
    [
      "the friend's, when the id stands for it",
      { ...nobody, friend_id: '100', nickname: '100' },
      '娜娜',
    ],
    ['the id of a stranger', { ...nobody, friend_id: '200', nickname: '200' }, '200'],
    [
      'the label of an assistant',
      { ...nobody, friend_id: 'bot_file-4', nickname: 'x' },
      '文件助手',
    ],
  ])('is %s', (_, session, name) => {
    const display = resolveSessionDisplay({ type: 0, ...session }, { friends, groups: [] });
    expect(display.displayName).toBe(name);
  });
});

test.each([
  [-10, 10, 'pending'],
  [-10, 40, 'vertical'],
  [-20, 17, 'pending'],
  [-20, 16, 'horizontal'],
] as const)('a finger moved by %d, %d is %s', (dx, dy, direction) => {
  expect(resolveSwipeDirection('pending', dx, dy)).toBe(direction);
  expect(resolveSwipeDirection('vertical', dx, dy)).toBe('vertical');
});

test.each([
  ['a long slow drag opens', { offset: -120, dx: -120, vx: 0, wasOpen: false }, -228],
  ['a short one springs back', { offset: -100, dx: -100, vx: 0, wasOpen: false }, 0],
  ['a flick opens', { offset: -20, dx: -20, vx: -0.5, wasOpen: false }, -228],
  ['a tap on an open row closes', { offset: -228, dx: 0, vx: 0, wasOpen: true }, 0],
  ['a flick to the right closes', { offset: -200, dx: 28, vx: 0.5, wasOpen: true }, 0],
  ['a small slow move leaves it open', { offset: -128, dx: 100, vx: 0, wasOpen: true }, -228],
])('%s', (_, release, target) => expect(getSwipeTarget(release)).toBe(target));
