/** Whether this device's user agreed to the privacy policy. Nothing withdraws it, not even sign-out. */
import { keyValue } from '../../platform/storage/keyValue';
import { Emitter } from '../async/emitter';

const KEY = '@veyapp/privacy-consent';
const ACCEPTED = 'accepted';

const announcements = new Emitter<{ granted: [] }>();

/** Rejects when the device's store can't be read. */
export async function hasPrivacyConsent(): Promise<boolean> {
  return (await keyValue.getItem(KEY)) === ACCEPTED;
}

/** Rejects, and tells nobody, when the consent could not be stored. */
export async function grantPrivacyConsent(): Promise<void> {
  await keyValue.setItem(KEY, ACCEPTED);
  announcements.emit('granted');
}

/** Called on every later grant. */
export const subscribeToPrivacyConsent = (listener: () => void) =>
  announcements.on('granted', listener);
