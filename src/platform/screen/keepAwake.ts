import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';

/** Keeps the screen on until the returned function is called, where the device can. */
export function keepAwake(tag: string): () => void {
  const activated = activateKeepAwakeAsync(tag);
  activated.catch(() => {});
  return () => void activated.then(() => deactivateKeepAwake(tag)).catch(() => {});
}
