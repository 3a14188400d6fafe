import { NoReplyError } from '../../auth/http/restClient';
import { getGlobalTCPManager } from '../../im/connection/coordinator';
import { reachability } from '../../platform/network/reachability';
import { TransferError } from '../../platform/network/sendFile';

/**
 * Repeats what got no reply while the device was offline, each time it is back. A failure with a
 * network and a connection rejects. `onWaiting` is called before each wait.
 */
export async function whenOnline<Result>(
  attempt: () => Promise<Result>,
  onWaiting: () => void,
): Promise<Result> {
  const connection = getGlobalTCPManager();
  let hasNetwork = true;
  /** During the attempt: the device has slept or changed networks, and the old line is dead. */
  let wasAway = false;
  let wake = () => {};
  const comeBack = () => {
    wasAway = true;
    wake();
  };
  const stopWatchingLogins = connection.on('loginAck', comeBack);
  // The connection is slow to notice that the network has gone, and may outlive a short gap.
  const stopWatchingNetwork = reachability.subscribe(({ isConnected }) => {
    if (!hasNetwork && isConnected) comeBack();
    hasNetwork = isConnected !== false;
  });
  try {
    for (;;) {
      wasAway = false;
      try {
        return await attempt();
      } catch (error) {
        const gotNoReply = error instanceof NoReplyError || error instanceof TransferError;
        const isOnline = hasNetwork && connection.isLoggedIn;
        if (!gotNoReply || (isOnline && !wasAway)) throw error;
        if (isOnline) continue;
      }
      onWaiting();
      await new Promise<void>(resolve => {
        wake = resolve;
      });
    }
  } finally {
    stopWatchingLogins();
    stopWatchingNetwork();
  }
}
