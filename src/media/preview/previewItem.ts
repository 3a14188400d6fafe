import { ownUserId } from '../../auth/ownUser';
import { generateCombineId } from '../../core/ids';
import { isHttpUrl } from '../../core/webAddress';
import type { Peer } from '../../im/messages/peer';
import { toPlainPath } from '../../platform/storage/paths';
import { FileCacheType } from '../../storage';
import { fileCacheManager } from '../../storage/fileCache/fileCacheManager';
import { withNotice } from '../../ui';

/** One page of the preview. All but the first two are what a forward or a favourite passes on. */
export interface MediaPreviewItem {
  type: 'image' | 'video';
  /** What is shown: a remote address or a local file. */
  uri: string;
  /** Where others find it, when `uri` is a local file. Missing while it is being uploaded. */
  remoteUrl?: string;
  thumbnailUrl?: string;
  name?: string;
  size?: number;
  mimeType?: string;
  /** Seconds. */
  duration?: number;
  width?: number;
  height?: number;
  /** When its message was sent, in epoch milliseconds. */
  timestamp?: number;
  /** In place of the preview's own, where the pages come from several messages. */
  sourceMessage?: PreviewSourceMessage;
}

export interface PreviewSourceMessage {
  id: string;
  /** The group's id, or the key of the two users. */
  combineId: string;
  /** 1 in a group. */
  sessionType: 0 | 1;
  displayName?: string;
}

export const sourceMessageOf = (
  id: string,
  { peer, title }: { peer: Peer; title: string },
): PreviewSourceMessage => ({
  id,
  combineId: peer.isGroup ? peer.id : generateCombineId(ownUserId(), peer.id),
  sessionType: peer.isGroup ? 1 : 0,
  displayName: title || undefined,
});

export const remoteUrlOf = ({ remoteUrl, uri }: MediaPreviewItem) =>
  [remoteUrl, uri].find(address => address && isHttpUrl(address));

/** The plain path of the file, or of its copy, which is downloaded if need be. */
export async function resolveMediaPath(uri: string, kind = FileCacheType.IMAGE): Promise<string> {
  if (!isHttpUrl(uri)) return toPlainPath(uri);
  return toPlainPath(await withNotice(fileCacheManager.downloadFile(uri, kind), '正在下载…'));
}

/** A video that was downloaded plays without a network, and after the server has it no longer. */
export const copyOrAddressOf = async (uri: string): Promise<string> =>
  (await fileCacheManager.getLocalPath(uri, FileCacheType.VIDEO, false).catch(() => null)) ?? uri;
