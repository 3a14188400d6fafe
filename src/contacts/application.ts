/** Asking somebody to be a friend, from wherever they were found, and answering them. */
import { useYouthModeStore, YOUTH_MODE_REFUSAL } from '../core/device/youthMode';
import { RefusedError } from '../core/errors';
import { getGlobalTCPManager } from '../im/connection/coordinator';

export const GREETING = '你好，我想加你为好友';
export const CUSTOMER_GREETING = '【邀请成为客户】';
export const APPLICATION_SENT = '已发送添加好友请求';

/** As the server numbers them, in a request and in the answer to it. */
export enum Status {
  waiting = 0,
  accepted = 1,
  refused = 2,
}
export type Answer = Status.accepted | Status.refused;

type Application = Parameters<ReturnType<typeof getGlobalTCPManager>['sendFriendApply']>;

export async function sendApplication(...application: Application): Promise<void> {
  refuseInYouthMode();
  await getGlobalTCPManager().sendFriendApply(...application);
}

export async function answerApplication(userId: string, answer: Answer): Promise<void> {
  if (answer === Status.accepted) refuseInYouthMode();
  await getGlobalTCPManager().sendFriendHandle(userId, answer);
}

function refuseInYouthMode(): void {
  if (useYouthModeStore.getState().enabled) throw new RefusedError(YOUTH_MODE_REFUSAL);
}
