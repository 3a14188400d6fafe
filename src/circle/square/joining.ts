import { queryClient } from '../../core/query/queryClient';
import { joinGroup } from '../../im/groups/groupCommands';
import { groupSquareKeys } from './queries';

export const JOIN_FAILURE = { failureTitle: '加入群聊失败', failure: '网络异常，请稍后重试' };

/** Also said to somebody who expected to walk in: who was once expelled can only apply. */
export const APPLIED = '已提交申请';

/** Applies when there is a reason. Resolves to whether the user is a member now. */
export async function joinFromSquare(groupId: string, reason?: string): Promise<boolean> {
  const isMember = await joinGroup(groupId, reason, reason === undefined);
  await queryClient.invalidateQueries({ queryKey: groupSquareKeys.detail(groupId) });
  return isMember;
}

/** The parameters of its conversation. */
export const roomOf = (groupId: string, name: string) => ({
  sessionId: groupId,
  name,
  isGroup: true,
});
