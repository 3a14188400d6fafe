/** Asking somebody to be a friend, from wherever they were found. */
import { useYouthModeStore } from '../core/device/youthMode';
import { YOUTH_MODE_REFUSAL } from '../core/device/youthModeRestriction';
import { RefusedError } from '../core/errors';
import { getGlobalTCPManager } from '../im/connection/coordinator';

export const GREETING = '你好，我想加你为好友';
export const CUSTOMER_GREETING = '【邀请成为客户】';
export const APPLICATION_SENT = '已发送添加好友请求';

type Application = Parameters<ReturnType<typeof getGlobalTCPManager>['sendFriendApply']>;

export async function sendApplication(...application: Application): Promise<void> {
  if (useYouthModeStore.getState().enabled) throw new RefusedError(YOUTH_MODE_REFUSAL);
  await getGlobalTCPManager().sendFriendApply(...application);
}
