/** Sends a local file into a conversation: it shows at once, is uploaded, and then goes out. */

import { ownUserId } from '../../auth/ownUser';
import { RefusedError } from '../../core/errors';
import { syncEmitter } from '../../core/events';
import { logError, logWarn } from '../../core/log';
import { parseFileContent } from '../../core/messages/content';
import type { MessageExtra } from '../../core/messages/kinds';
import { isHttpUrl } from '../../core/webAddress';
import type { OutgoingMessage } from '../../im/messages/outgoingMessage';
import type { Peer } from '../../im/messages/peer';
import { holdPlace, recordFailure, sendMessage } from '../../im/messages/sendMessage';
import { forgetUnstored, noteUnstored, type Unstored } from '../../im/messages/unstored';
import { showAlert } from '../../platform/dialogs/alert';
import { toFileUri } from '../../platform/storage/paths';
import { uuid } from '../../platform/system/crypto';
import { FileCacheType, MessageLocalStatus, messageDAO } from '../../storage';
import { fileCacheManager } from '../../storage/fileCache/fileCacheManager';
import { isNsfwRejected, NSFW_REJECTED_MESSAGE } from '../moderation/detect';
import { discardPickedCopy } from '../pick/pickedCopy';
import { Line } from './line';
import { extensionOf, resolveImageMime, UNKNOWN_TYPE } from './mimeTypes';
import { describeUploadError, type UploadSource, uploadChatFile } from './upload';
import { trackProgress } from './uploadProgress';
import { whenOnline } from './whenOnline';

const CACHE_KINDS = {
  image: FileCacheType.IMAGE,
  voice: FileCacheType.VOICE,
  video: FileCacheType.VIDEO,
  file: FileCacheType.FILE,
};

export type MediaKind = keyof typeof CACHE_KINDS;

const isMediaKind = (kind: string): kind is MediaKind => kind in CACHE_KINDS;

export interface OutgoingMedia {
  localFile: string;
  kind: MediaKind;
  /** fileName, fileSize, mimeType, duration, width, height: what is known. */
  extra?: MessageExtra;
  /** Of an earlier attempt, which this one replaces. */
  fingerprint?: string;
  /** The same for all that belong together. */
  line?: Line;
  /** The caller tells of a failure itself. */
  isQuiet?: boolean;
}

export interface MediaSendResult {
  fingerprint: string;
  remoteUrl: string;
  /** Rejects when the server refuses the message or does not answer. May be ignored. */
  accepted: Promise<void>;
}

/** What a placeholder stands for; null for a message that needs no upload any more. */
export function uploadOf(message: OutgoingMessage): OutgoingMedia | null {
  const { type: kind, content: localFile, extra, fingerprint } = message;
  if (!extra?.uploading || !isMediaKind(kind)) return null;
  const { uploading: _, ...known } = extra;
  return { localFile, kind, extra: known, fingerprint };
}

/** Goes on with uploads that the end of the app has cut off. Each message says how it fares. */
export function resumeUploads(left: readonly Unstored[]): void {
  const lines = new Map<string, Line>();
  for (const { peer, message } of left) {
    const media = uploadOf(message);
    if (!media) continue;
    const line = lines.get(peer.id) ?? new Line();
    lines.set(peer.id, line);
    sendMediaMessage(peer, { ...media, line }).catch(error =>
      logWarn('[sendMedia] An upload of the last start failed:', error),
    );
  }
}

const underWay = new Map<string, Promise<MediaSendResult>>();

/**
 * Resolves when the file is uploaded and the connection has the message; from there on it fares as
 * a text does. Without a network it waits. Rejects when the file did not get that far, which the
 * person has been told by then.
 */
export function sendMediaMessage(peer: Peer, media: OutgoingMedia): Promise<MediaSendResult> {
  const { fingerprint = uuid() } = media;
  const sending =
    underWay.get(fingerprint) ??
    send(peer, media, fingerprint).finally(() => underWay.delete(fingerprint));
  underWay.set(fingerprint, sending);
  return sending;
}

async function send(peer: Peer, media: OutgoingMedia, fingerprint: string) {
  const sentBefore = media.fingerprint && (await addressOfSent(fingerprint));
  if (sentBefore) {
    forgetUnstored(fingerprint);
    return { fingerprint, remoteUrl: sentBefore, accepted: Promise.resolve() };
  }

  const { kind: type } = media;
  const source = sourceOf(media);
  const progress = trackProgress(fingerprint);
  const placeholder = {
    type,
    content: source.uri,
    extra: { ...media.extra, uploading: true },
    fingerprint,
  };
  // Whoever tells of the failure also sends again.
  if (!media.isQuiet) noteUnstored({ userId: ownUserId(), peer, message: placeholder });
  const place = media.line?.join(() => (progress.isWanted() ? placeholder : null));
  try {
    await holdPlace(peer, placeholder);
    const { url, thumbnailUrl } = await whenOnline(() => {
      if (!progress.isWanted()) throw new Withdrawn();
      return uploadChatFile(source, progress.report, progress.signal);
    }, progress.pause);
    const extra = thumbnailUrl ? { ...media.extra, thumbnailUrl } : media.extra;
    await fileCacheManager.recordSenderFile(url, source.uri, CACHE_KINDS[type], extra);
    await place?.turn;
    const isStored = (await messageDAO.getMessageByFingerprint(fingerprint)) !== null;
    if (!isStored || !progress.isWanted()) throw new Withdrawn();

    const { accepted } = sendMessage(peer, { type, content: url, extra, fingerprint });
    accepted.catch(error =>
      logWarn(
        error instanceof RefusedError
          ? '[ChatRoomScreen] message rejected by server:'
          : '[ChatRoomScreen] post-upload send error (file already on server):',
        error,
      ),
    );
    // It is the newest now, and those behind it belong below.
    const behind = place?.leave() ?? [];
    if (behind.length > 0) {
      holdPlace(peer, ...behind).catch(error => logWarn('[sendMedia] Not moved down:', error));
    }
    progress.finish();
    // The bubble goes on showing the local file; later ones need this, perhaps without a network.
    if (thumbnailUrl) {
      fileCacheManager.downloadFile(thumbnailUrl, FileCacheType.IMAGE).catch(() => {});
    }
    return { fingerprint, remoteUrl: url, accepted };
  } catch (error) {
    const isWithdrawn = error instanceof Withdrawn || !progress.isWanted();
    place?.leave();
    progress.abandon();
    if (!isWithdrawn) {
      await keepFailure(fingerprint, source, error);
      if (!media.isQuiet) tellFailure(error);
    }
    // Last: a page that is being left fails its uploads too, and the next start shall go on with them.
    forgetUnstored(fingerprint);
    throw isWithdrawn ? new Withdrawn() : error;
  }
}

/** The message was deleted meanwhile, or its sender has signed out. */
export class Withdrawn extends Error {
  override name = 'Withdrawn';
}

async function addressOfSent(fingerprint: string): Promise<string | undefined> {
  const row = await messageDAO.getMessageByFingerprint(fingerprint);
  const { url } = parseFileContent(row?.msg_content);
  return row?.local_status === MessageLocalStatus.COMPLETED && isHttpUrl(url) ? url : undefined;
}

function sourceOf({ localFile, kind, extra }: OutgoingMedia): UploadSource {
  const name = extra?.fileName || localFile.split('/').at(-1) || 'file';
  const usualType = {
    image: resolveImageMime(name),
    video: 'video/mp4',
    voice: `audio/${extensionOf(name).slice(1) || 'aac'}`,
    file: UNKNOWN_TYPE,
  }[kind];
  return { uri: toFileUri(localFile), name, type: extra?.mimeType || usualType };
}

async function keepFailure(
  fingerprint: string,
  { uri }: UploadSource,
  error: unknown,
): Promise<void> {
  if (isNsfwRejected(error)) {
    await removePlaceholder(fingerprint);
    await discardPickedCopy(uri);
    return;
  }
  logError('[ChatRoomScreen] file upload failed:', error);
  await recordFailure(fingerprint);
}

function tellFailure(error: unknown): void {
  if (isNsfwRejected(error)) alertOnce('无法发送', NSFW_REJECTED_MESSAGE);
  else alertOnce('发送失败', describeUploadError(error));
}

/** For a message that no retry would get through. */
async function removePlaceholder(fingerprint: string): Promise<void> {
  await messageDAO
    .deleteMessage(fingerprint)
    .catch(error => logError('[ChatRoomScreen] delete rejected message failed:', error));
  syncEmitter.emit('messageWithdrawn', fingerprint);
}

const showing = new Set<string>();

/** Nine pictures tend to fail for one reason. */
function alertOnce(title: string, text: string): void {
  if (showing.has(text)) return;
  showing.add(text);
  showAlert(title, text, [{ text: '确定', style: 'cancel', onPress: () => showing.delete(text) }]);
}
