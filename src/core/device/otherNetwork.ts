import { reachability } from '../../platform/network/reachability';

/**
 * Hears each move to another network, such as from Wi-Fi to mobile data. No connection survives it, and an
 * iPhone's only falls silent, which takes a minute to show. Returns the function that ends it.
 */
export function onOtherNetwork(listener: () => void): () => void {
  let before: string | undefined;
  return reachability.subscribe(({ isConnected, isInternetReachable, type }) => {
    if (!isConnected || isInternetReachable === false || !type) return;
    const isAnother = type !== (before ?? type);
    before = type;
    if (isAnother) listener();
  });
}
