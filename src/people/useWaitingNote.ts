import { useSyncExternalStore } from 'react';
import { getGlobalTCPManager } from '../im/connection/coordinator';

/** Without a connection a message waits in the outbox, however long: a spinner needs these words. */
export function useWaitingNote(isSending: boolean): string | undefined {
  const isConnected = useSyncExternalStore(subscribe, () => getGlobalTCPManager().isConnected());
  return isSending && !isConnected ? '网络恢复后继续发送' : undefined;
}

const subscribe = (onChange: () => void) => getGlobalTCPManager().on('stateChange', onChange);
