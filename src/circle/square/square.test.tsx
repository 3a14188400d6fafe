import { useNavigation } from '@react-navigation/native';
import { QueryClientProvider } from '@tanstack/react-query';
import { act, render, renderHook, screen } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { http } from '../../auth/http/http';
import { queryClient } from '../../core/query/queryClient';
import { useGroupStore } from '../../im/groups/groupStore';
import { groupSquareApi } from './groupSquareApi';
import { useRandomMatch } from './home/useRandomMatch';
import { JoinBar } from './JoinBar';
import { joinFromSquare } from './joining';
import { useGroupSquare, useGroupSquareMine } from './queries';
import { useQuiz, WRONG_FEEDBACK_MS } from './quiz/useQuiz';
import {
  type JoinMode,
  readDetail,
  readGroup,
  readQuizQuestion,
  readSettings,
  type SquareGroup,
} from './records';
import { useListing } from './settings/useListing';

jest.mock('./joining');
jest.mock('@react-navigation/native', () => ({ useNavigation: jest.fn(), useFocusEffect() {} }));

const pass = (milliseconds = 10) => act(() => jest.advanceTimersByTimeAsync(milliseconds));

beforeEach(() => {
  jest.clearAllMocks();
  jest.useFakeTimers();
});
afterEach(() => queryClient.clear());

test.each([null, { code: '000000' }])('no group is found in the reply %j', async reply => {
  jest.spyOn(http, 'get').mockResolvedValue(reply);
  expect(await groupSquareApi.match()).toBeNull();
  expect(await groupSquareApi.quiz({ index: 0 })).toBeNull();
});

test('each batch leaves out all before it, until the filter changes', async () => {
  const all = Array.from({ length: 25 }, (_, groupId) => readGroup({ groupId }));
  jest.spyOn(groupSquareApi, 'list').mockImplementation(async ({ excludeIds }) => ({
    data: all.filter(({ groupId }) => !excludeIds?.includes(groupId)).slice(0, 10),
  }));
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
  );
  const initialProps: { joinMode?: JoinMode } = {};
  const { result, rerender } = await renderHook(useGroupSquare, { wrapper, initialProps });
  const shownAfter = async (change: () => unknown) => {
    await act(async () => change());
    await pass();
    return [result.current.batch?.[0]?.groupId, result.current.exhausted];
  };

  expect(await shownAfter(() => {})).toEqual(['0', false]);
  expect(await shownAfter(() => result.current.refresh())).toEqual(['10', false]);
  expect(await shownAfter(() => result.current.refresh())).toEqual(['20', true]);
  await rerender({ joinMode: 0 });
  expect(await shownAfter(() => {})).toEqual(['0', false]);
});

test('who is let in while a group shows can enter it', async () => {
  await render(<JoinBar group={readDetail({ groupId: '7', groupName: '茶水间', joinMode: 1 })} />);
  expect(screen.getByRole('button', { name: '申请加入' })).toBeOnTheScreen();
  const group = { id: '7', groupName: '茶水间', owner: '2' };
  await act(async () => useGroupStore.getState().setGroups([group]));
  expect(screen.getByRole('button', { name: '进入群聊' })).toBeOnTheScreen();
});

test('a match that is called off joins nothing', async () => {
  const reply = Promise.withResolvers<SquareGroup>();
  jest.spyOn(groupSquareApi, 'match').mockReturnValue(reply.promise);
  const { result } = await renderHook(() => useRandomMatch(undefined));
  const matching = result.current.match();
  await act(async () => result.current.close());
  reply.resolve(readGroup({ groupId: 1, joinMode: 0 }));
  await matching;
  expect(joinFromSquare).not.toHaveBeenCalled();
});

test('a match shows until its group has been joined: who sees nothing asks for a second', async () => {
  const navigate = jest.fn();
  jest.mocked(useNavigation).mockReturnValue({ navigate });
  jest.spyOn(groupSquareApi, 'match').mockResolvedValue(readGroup({ groupId: 1, joinMode: 0 }));
  const joined = Promise.withResolvers<boolean>();
  jest.mocked(joinFromSquare).mockReturnValueOnce(joined.promise);
  const { result } = await renderHook(() => useRandomMatch(undefined));
  await act(async () => result.current.start());
  await act(async () => void result.current.match());
  expect(result.current.state).toBe('matching');
  await act(async () => joined.resolve(true));
  expect(result.current.state).toBe('idle');
  expect(navigate).toHaveBeenCalledTimes(1);
});

test('who calls a match off while it joins, and asks again, gets into the next group', async () => {
  const navigate = jest.fn();
  jest.mocked(useNavigation).mockReturnValue({ navigate });
  const match = jest.spyOn(groupSquareApi, 'match');
  for (const groupId of [1, 2]) match.mockResolvedValueOnce(readGroup({ groupId, joinMode: 0 }));
  jest.mocked(joinFromSquare).mockReturnValueOnce(new Promise(() => {}));
  const { result } = await renderHook(() => useRandomMatch(undefined));
  await act(async () => void result.current.match());
  await act(async () => result.current.close());
  jest.mocked(joinFromSquare).mockResolvedValueOnce(true);
  await act(async () => result.current.match());
  expect(navigate).toHaveBeenCalledTimes(1);
});

test('the quiz goes from group to group, and sends the answers of one together', async () => {
  const ask = jest.spyOn(groupSquareApi, 'quiz').mockImplementation(async request => {
    const groupId = request.groupId ?? 'abc'[request.excludeIds?.length ?? 0];
    const currentIndex = request.groupId ? request.index : 0;
    const questionId = `${groupId}${currentIndex}`;
    return readQuizQuestion({ groupId, questionId, currentIndex, totalQuestions: 2, remaining: 5 });
  });
  const submit = jest.spyOn(groupSquareApi, 'quizSubmit');
  const onJoined = jest.fn();
  const { result } = await renderHook(() => useQuiz(undefined, onJoined));
  const answer = async (text: string) => {
    await act(async () => result.current.setAnswer(text));
    await act(async () => result.current.submit());
  };

  await answer('skipped');
  await act(async () => result.current.skip());
  expect(ask).toHaveBeenLastCalledWith({ index: 1, skipGroupId: 'a', excludeIds: ['a'] });

  submit.mockResolvedValue({ passed: false, remaining: 4 });
  await answer(' one ');
  await answer('two');
  await answer('in the pause');
  expect(submit.mock.calls).toEqual([[{ groupId: 'b', answers: { b0: 'one', b1: 'two' } }]]);
  await pass(WRONG_FEEDBACK_MS);
  expect(ask).toHaveBeenLastCalledWith({ index: 0, excludeIds: ['a', 'b'] });

  submit.mockResolvedValue({ passed: true, remaining: 4 });
  jest.mocked(joinFromSquare).mockRejectedValueOnce(new Error('offline')).mockResolvedValue(true);
  await answer('three');
  await answer('four');
  expect(result.current).toMatchObject({ feedback: '入群失败，请稍后重试', answer: 'four' });
  await act(async () => result.current.submit());
  expect(onJoined).toHaveBeenCalledTimes(1);
});

test('what an owner writes while the last is being saved stays in the form', async () => {
  const settings = readSettings({ groupId: '7', groupName: '茶水间', intro: 'first' });
  const mine = jest.spyOn(groupSquareApi, 'mine').mockResolvedValue(settings);
  jest.spyOn(groupSquareApi, 'open').mockResolvedValue(undefined);
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
  );
  const { result } = await renderHook(
    () => {
      useGroupSquareMine('7');
      return useListing('7', settings);
    },
    { wrapper },
  );
  await pass();
  const reply = Promise.withResolvers<typeof settings>();
  mine.mockReturnValue(reply.promise);
  await act(async () => result.current.list(true));
  await act(async () => result.current.edit({ intro: 'first and second' }));
  reply.resolve(settings);
  await pass();
  expect(result.current).toMatchObject({
    isBusy: false,
    // The server has taken it, but doesn't show it.
    isListed: false,
    form: { intro: 'first and second' },
  });
});
