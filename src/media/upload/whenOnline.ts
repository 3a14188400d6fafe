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
  let wake = () => {};
  const stopWatchingLogins = connection.on('loginAck', () => wake());
  // The connection is slow to notice that the network has gone, and may outlive a short gap.
  const stopWatchingNetwork = reachability.subscribe(({ isConnected }) => {
    if (!hasNetwork && isConnected) wake();
    hasNetwork = isConnected !== false;
  });
  try {
    for (;;) {
      try {
        return await attempt();
      } catch (error) {
        const gotNoReply = error instanceof NoReplyError || error instanceof TransferError;
        if (!gotNoReply || (hasNetwork && connection.isLoggedIn)) throw error;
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
