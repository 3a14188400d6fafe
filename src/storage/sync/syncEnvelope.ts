/** The answer to a delta-sync request: a page of changes, or why there is none. */
import { allUnder, isLong, type KeepAsText, parseJson } from '../../core/json';
import { asFields, asList, asNumber, asText, isFields } from '../../core/read';

export interface SyncEvent {
  eventType: string;
  entityKey: string;
  /** An object, or its JSON text. */
  payload: unknown;
}

/** Where a snapshot goes on. The server's own words: they are handed back as they came. */
export interface SnapshotContinuation {
  snapshotSyncSeq: string;
  snapshotPhase: string;
  snapshotAfterId: string;
  snapshotChunkIndex: number;
}

/** Sequences are decimal texts of any length. */
export interface SyncPage extends Partial<SnapshotContinuation> {
  events: readonly SyncEvent[];
  /** The cursor once this page is stored. */
  nextSyncSeq: string;
  /** The newest sequence that the server has. */
  serverSyncSeq: string;
  hasMore: boolean;
  /** The page belongs to a snapshot of the whole account. */
  fullResyncRequired: boolean;
}

export interface SyncEnvelope {
  code: string;
  message?: string;
  page?: SyncPage;
}

const SUCCESS = '000000';
const FULL_RESYNC = '000091';

/** Throws when the text is not JSON. */
export function parseSyncEnvelope(text: string): SyncEnvelope {
  const envelope = parseSyncJson(text);
  if (!isFields(envelope)) return { code: SUCCESS };
  return {
    code: asText(envelope.code) ?? SUCCESS,
    message: asText(envelope.message),
    page: readPage(envelope.value),
  };
}

/** The page that an answer brings, or the error that it stands for. */
export function pageOrError({ code, message, page }: SyncEnvelope): SyncPage | Error {
  if (code === FULL_RESYNC) {
    if (page?.fullResyncRequired) return page;
    return new Error('server requested full resync without a canonical snapshot');
  }
  if (code === SUCCESS && page) return page;
  return new Error(message ?? `sync failed: ${code}`);
}

/** JSON of the sync protocol: ids and sequences become text whatever their length. */
export const parseSyncJson = (text: string): unknown => parseJson(text, keepAsText);

const isNamed = allUnder(
  new Set([
    'syncSeq',
    'nextSyncSeq',
    'serverSyncSeq',
    'snapshotSyncSeq',
    'snapshotAfterId',
    'id',
    'msgSeq',
    'msgFrom',
    'msgTo',
    'groupId',
    'readMsgSeq',
    'prefVersion',
  ]),
);
const keepAsText: KeepAsText = (digits, member) =>
  isNamed(digits, member) || isLong(digits, member);

/** Without a cursor to store, a page is none. */
function readPage(value: unknown): SyncPage | undefined {
  if (!isFields(value)) return undefined;
  const nextSyncSeq = asText(value.nextSyncSeq);
  if (nextSyncSeq === undefined) return undefined;
  return {
    events: asList(value.events).map(readEvent),
    nextSyncSeq,
    serverSyncSeq: asText(value.serverSyncSeq) ?? nextSyncSeq,
    hasMore: value.hasMore === true,
    fullResyncRequired: value.fullResyncRequired === true,
    snapshotSyncSeq: asText(value.snapshotSyncSeq),
    snapshotPhase: asText(value.snapshotPhase),
    snapshotAfterId: typeof value.snapshotAfterId === 'string' ? value.snapshotAfterId : undefined,
    snapshotChunkIndex: asNumber(value.snapshotChunkIndex),
  };
}

function readEvent(value: unknown): SyncEvent {
  const event = asFields(value);
  return {
    eventType: asText(event.eventType) ?? '',
    entityKey: asText(event.entityKey) ?? '',
    payload: event.payload,
  };
}
