/** What other apps hand over through the system's share sheet. It waits there until somebody listens. */
import {
  clearSharedPayloads,
  getResolvedSharedPayloadsAsync,
  getSharedPayloads,
  type ResolvedSharePayload,
  type SharePayload,
} from 'expo-sharing';
import { AppState, Linking, Platform } from 'react-native';
import { files } from '../storage/files';
import type { OnShared, SharedThing, ShareSource } from './sharedContent.types';

const SOURCE: ShareSource =
  Platform.OS === 'ios'
    ? { platform: 'ios', entry: 'share_extension' }
    : { platform: 'android', entry: 'share_intent' };

export const onShared: OnShared = listener => {
  let turn = Promise.resolve();
  const take = async () => {
    const payloads = getSharedPayloads();
    if (payloads.length === 0) return;
    await listener({ things: await thingsOf(payloads), source: SOURCE });
    // The system holds one share only, and the next may have come meanwhile.
    if (JSON.stringify(getSharedPayloads()) === JSON.stringify(payloads)) clearSharedPayloads();
  };
  // What fails stays with the system, for the next look.
  const look = () => {
    turn = turn.then(take).catch(() => {});
  };
  const subscriptions = [
    AppState.addEventListener('change', state => state === 'active' && look()),
    // Beside another app on a split screen this one is active already.
    Linking.addEventListener('url', look),
  ];
  look();
  return () => {
    for (const subscription of subscriptions) subscription.remove();
  };
};

const isWords = ({ shareType }: SharePayload) => shareType === 'text' || shareType === 'url';

async function thingsOf(payloads: SharePayload[]): Promise<SharedThing[]> {
  const resolved = await resolve(payloads);
  return payloads.map((payload, place) => {
    const file = resolved[place];
    // A text that names a file is no file: only the system's own copies are read.
    const copy = file?.contentUri?.startsWith('file:') ? file.contentUri : undefined;
    if (isWords(payload) && !copy) return { text: payload.value };
    return {
      name: file?.originalName ?? payload.value,
      mimeType: file?.contentMimeType ?? payload.mimeType ?? '',
      size: file?.contentSize ?? 0,
      saveAs: path => (copy ? files.copy(copy, path) : Promise.reject(new Error('not readable'))),
    };
  });
}

/** The files of a share. Resolving a link would fetch it, and all would fail with it. */
async function resolve(payloads: SharePayload[]): Promise<Partial<ResolvedSharePayload>[]> {
  // An iPhone has made its copies before, and also shares links beside files.
  if (Platform.OS === 'ios') {
    return payloads.map(payload =>
      isWords(payload)
        ? {}
        : { contentUri: payload.value, originalName: decodeURIComponent(payload.value) },
    );
  }
  const needsFiles = payloads.some(payload => !isWords(payload) || isLocal(payload.value));
  return needsFiles ? getResolvedSharedPayloadsAsync().catch(() => []) : [];
}

const isLocal = (address: string) => /^(file|content):/.test(address);
