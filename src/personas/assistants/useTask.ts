/** One task, followed for as long as it is active, and what the user can do to it. */
import { StackActions, useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useAction } from '../../ui';
import { UNCACHED } from '../queries';
import { assistantApi, type Decision } from './assistantApi';
import { ACTIVE_TASK_STATUSES } from './task';

const POLL_INTERVAL = 3_000;

export type TaskActions = ReturnType<typeof useTask>['actions'];

export function useTask(taskId: string) {
  const navigation = useNavigation();
  const query = useQuery({
    queryKey: ['assistantTask', taskId],
    queryFn: () => assistantApi.getTask(taskId),
    ...UNCACHED,
    // It rests in a browser's tab that is out of sight.
    refetchInterval: ({ state: { data } }) =>
      ACTIVE_TASK_STATUSES.includes(data?.task.status ?? '') && POLL_INTERVAL,
  });
  const { refetch } = query;

  const thenReload = (request: Promise<unknown>) => request.then(() => refetch());
  const failing = (failureTitle: string) => ({ failureTitle, failure: '请稍后重试' });

  const cancel = useAction(() => thenReload(assistantApi.cancel(taskId)), failing('操作失败'));
  const decide = useAction(
    (approvalId: string, decision: Decision) =>
      thenReload(assistantApi.decideApproval(taskId, approvalId, decision)),
    { ...failing('操作失败'), takesRow: true },
  );
  const answer = useAction(
    (questionId: string, text: string) => thenReload(assistantApi.answer(taskId, questionId, text)),
    failing('回答失败'),
  );
  const retry = useAction(() => assistantApi.retry(taskId), {
    ...failing('重试失败'),
    onDone: id => navigation.dispatch(StackActions.replace('AssistantTaskDetail', { taskId: id })),
  });

  const isBusy = [cancel, decide, answer, retry].some(action => action.isBusy);
  return {
    query,
    actions: {
      isBusy,
      cancel: cancel.run,
      decide: decide.run,
      answer: answer.run,
      retry: retry.run,
    },
  };
}
