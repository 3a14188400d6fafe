import { useAction } from '../ui';
import type { Task } from './task';
import { useToggleTaskComplete } from './taskQueries';

/** Completes or reopens a task as it is shown, and says so when that is refused. */
export function useCompletion({ takesRow = false } = {}) {
  const { mutateAsync } = useToggleTaskComplete();
  const toggle = ({ id, status, version }: Task) => mutateAsync({ taskId: id, status, version });
  return useAction(toggle, { failure: '操作失败，请重试', takesRow });
}
