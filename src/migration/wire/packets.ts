/** What two phones say to each other. What the other one says is read here before it is used. */

import { extractPureUserId } from '../../core/ids';
import { asFields, asNumber, asText } from '../../core/read';
import { HOWEVER_OLD, readInstant } from '../../core/time/beijingTime';
import { FileCacheType } from '../../storage';

export const MIGRATION_PROTOCOL_VERSION = 2;

export enum PacketType {
  HANDSHAKE_REQ = 1,
  HANDSHAKE_ACK = 2,
  HANDSHAKE_NAK = 3,
  SESSION_START = 17,
  SESSION_END = 18,
  MESSAGE_BATCH = 32,
  FILE_START = 48,
  FILE_CHUNK = 49,
  FILE_END = 50,
  FILE_SKIP = 51,
  ACK = 64,
  COMPLETE = 80,
  ERROR = 81,
  HEARTBEAT = 96,
}

export enum ErrorCodes {
  TOKEN_INVALID = 'TOKEN_INVALID',
  TOKEN_EXPIRED = 'TOKEN_EXPIRED',
  TOO_MANY_ATTEMPTS = 'TOO_MANY_ATTEMPTS',
  DISK_FULL = 'DISK_FULL',
  FILE_CHECKSUM_MISMATCH = 'FILE_CHECKSUM_MISMATCH',
  CONNECTION_LOST = 'CONNECTION_LOST',
  USER_CANCELLED = 'USER_CANCELLED',
  ACCOUNT_MISMATCH = 'ACCOUNT_MISMATCH',
  PROTOCOL_UNSUPPORTED = 'PROTOCOL_UNSUPPORTED',
  UNKNOWN = 'UNKNOWN',
}

export interface MigrationError {
  code: string;
  message: string;
}

export function readError(payload: unknown): MigrationError {
  const { code, message } = asFields(payload);
  return { code: asText(code) ?? 'REMOTE_ERROR', message: asText(message) ?? 'Unknown error' };
}

export interface MigrationSessionMeta {
  id: string;
  /** 1 is a group. */
  type: 0 | 1;
  friendId: string | null;
  groupId: string | null;
  name: string;
  avatar: string;
  lastMessage: string;
  /** ISO time in UTC. */
  updatedAt: string | null;
}

export function readSessionMeta(payload: unknown): MigrationSessionMeta {
  const fields = asFields(payload);
  const groupId = (fields.type === 1 && asText(fields.groupId)) || null;
  const time = readInstant(asText(fields.updatedAt) ?? '', HOWEVER_OLD);
  return {
    id: asText(fields.id) ?? '',
    type: groupId ? 1 : 0,
    friendId: (!groupId && extractPureUserId(asText(fields.friendId))) || null,
    groupId,
    name: asText(fields.name) ?? '',
    avatar: asText(fields.avatar) ?? '',
    lastMessage: asText(fields.lastMessage) ?? '',
    updatedAt: time === undefined ? null : new Date(time).toISOString(),
  };
}

export interface MigrationFileMeta {
  url: string;
  fileType: FileCacheType;
  /** Bytes. */
  size: number;
  /** In spite of its name a CRC-32, see ./checksum. Empty: the source has none. */
  md5: string;
}

export function readFileMeta(payload: unknown): MigrationFileMeta {
  const { url, fileType, size, md5 } = asFields(payload);
  const isKnown = typeof fileType === 'number' && fileType in FileCacheType;
  return {
    url: asText(url) ?? '',
    fileType: isKnown ? fileType : FileCacheType.FILE,
    size: asNumber(size) ?? 0,
    md5: asText(md5) ?? '',
  };
}

/** The named fields as numbers; a missing one is 0. */
export function readCounts<Name extends string>(payload: unknown, ...names: Name[]) {
  const fields = asFields(payload);
  const counts = names.map(name => [name, asNumber(fields[name]) ?? 0]);
  return Object.fromEntries(counts) as Record<Name, number>;
}

export const readOffer = (payload: unknown) =>
  readCounts(payload, 'sessionCount', 'messageCount', 'fileTotalSize');

export const readStats = (payload: unknown) =>
  readCounts(
    payload,
    'totalSessions',
    'newMessages',
    'skippedMessages',
    'failedMessages',
    'totalFiles',
    'successFiles',
    'skippedFiles',
    'failedFiles',
  );

export type MigrationStats = ReturnType<typeof readStats>;
