/** A group's questions come one by one; only the server knows, after the last, whether all were right. */
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { explain, RefusedError } from '../../../core/errors';
import { useIsOpen } from '../../../ui';
import { groupSquareApi, type QuizRequest } from '../groupSquareApi';
import { joinFromSquare } from '../joining';
import type { SquareQuizQuestion } from '../records';

export const WRONG_FEEDBACK_MS = 1500;

interface Quiz {
  question?: SquareQuizQuestion;
  /** Stands in place of a question. */
  finalMessage?: string;
  /** "wrong" is a pause before the next group, or the end when the quiz is of one group only. */
  activity: 'answering' | 'busy' | 'wrong';
  answer: string;
  /** A failure, after which the question can be sent again. */
  feedback?: string;
}

/** Without `targetId` the server picks one group after the other. */
export function useQuiz(
  targetId: string | undefined,
  onJoined: (question: SquareQuizQuestion) => void,
) {
  const isOpen = useIsOpen();
  const [quiz, setQuiz] = useState<Quiz>({ activity: 'busy', answer: '' });
  const change = (changes: Partial<Quiz>) => setQuiz(before => ({ ...before, ...changes }));
  /** Of the current group, by the ids of its questions. */
  const answers = useRef<Record<string, string>>({});
  const triedGroups = useRef(new Set<string>());
  const pause = useRef<ReturnType<typeof setTimeout>>(undefined);
  const { question, activity } = quiz;

  async function ask(request: QuizRequest): Promise<void> {
    const next = await groupSquareApi.quiz(request);
    if (next?.groupId !== question?.groupId) answers.current = {};
    const shown = next ? { question: next } : { finalMessage: '今日题目已答完' };
    setQuiz({ ...shown, activity: 'answering', answer: '' });
  }

  function askAnotherGroup(leftId: string, request: QuizRequest): Promise<void> {
    triedGroups.current.add(leftId);
    return ask({ ...request, excludeIds: [...triedGroups.current] });
  }

  function fail(error: unknown): void {
    const words = explain(error, '题目加载失败');
    change({ activity: 'answering', [question ? 'feedback' : 'finalMessage']: words });
  }

  async function answer(asked: SquareQuizQuestion, text: string): Promise<void> {
    const { groupId, questionId, currentIndex, totalQuestions } = asked;
    answers.current = { ...answers.current, [questionId]: text };
    if (currentIndex + 1 < totalQuestions) return ask({ groupId, index: currentIndex + 1 });

    const result = await groupSquareApi.quizSubmit({ groupId, answers: answers.current });
    if (!isOpen()) return;
    if (result.passed) return join(asked);
    change({ activity: 'wrong', question: { ...asked, remaining: result.remaining } });
    if (targetId) return;
    pause.current = setTimeout(() => {
      pause.current = undefined;
      askAnotherGroup(groupId, { index: 0 }).catch(fail);
    }, WRONG_FEEDBACK_MS);
  }

  async function join(passed: SquareQuizQuestion): Promise<void> {
    const isMember = await joinFromSquare(passed.groupId).catch(error => {
      throw new RefusedError(explain(error, '入群失败，请稍后重试'));
    });
    if (!isMember) change({ question: undefined, finalMessage: '已申请，等待群主审核' });
    else if (isOpen()) onJoined(passed);
  }

  function work(run: (asked: SquareQuizQuestion) => Promise<void>): void {
    if (!question || activity !== 'answering') return;
    change({ activity: 'busy', feedback: undefined });
    run(question).catch(fail);
  }

  const begin = useEffectEvent(() => void ask({ groupId: targetId, index: 0 }).catch(fail));
  useEffect(() => begin(), []);

  useFocusEffect(
    useCallback(
      () => () => {
        if (pause.current === undefined) return;
        clearTimeout(pause.current);
        pause.current = undefined;
        setQuiz(before => ({ ...before, activity: 'answering' }));
      },
      [],
    ),
  );

  return {
    ...quiz,
    setAnswer: (text: string) => change({ answer: text }),
    submit() {
      const text = quiz.answer.trim();
      if (text) work(asked => answer(asked, text));
    },
    skip: () =>
      work(({ groupId, currentIndex }) =>
        askAnotherGroup(groupId, { index: currentIndex, skipGroupId: groupId }),
      ),
  };
}
