/** What another app shared, from its arrival until all of it is in a chat. */
import { asFields, asList, asNumber, asOneOf, asText } from '../../core/read';
import { DAY } from '../../core/time/durations';
import type { ShareSource } from '../../platform/sharing/sharedContent.types';
import { currentPath } from '../../platform/storage/currentPath';
import {
  type IncomingShareItem,
  ITEM_STATUSES,
  MEDIA_KINDS,
  validateIncomingShareItems,
} from './shareItems';

export const SHARE_TASK_TTL_MS = DAY;
export const MAX_NOTE_LENGTH = 500;

const STATUSES = ['pending', 'selecting', 'confirmed', 'sending', 'completed'] as const;

export interface IncomingShareTask {
  id: string;
  /** Epoch milliseconds. */
  createdAt: number;
  status: (typeof STATUSES)[number];
  items: readonly IncomingShareItem[];
  source?: ShareSource;
  target?: IncomingShareTarget;
  /** The user's own words, sent after the items. */
  note?: string;
  /** Fixed before the first attempt, so that nobody gets the note twice. */
  noteFingerprint?: string;
  noteSent?: boolean;
}

export interface IncomingShareTarget {
  /** The friend's user id, or the group id. */
  id: string;
  type: 'single' | 'group';
  name: string;
  avatar?: string;
}

const isSameTarget = (one: IncomingShareTarget | undefined, other: IncomingShareTarget) =>
  one?.id === other.id && one.type === other.type;

/** Another conversation has had none of it: there the share begins anew. */
export function withTarget(
  task: IncomingShareTask,
  target: IncomingShareTarget,
): IncomingShareTask {
  const aimed: IncomingShareTask = { ...task, target, status: 'selecting' };
  if (isSameTarget(task.target, target)) return aimed;
  return {
    ...aimed,
    items: task.items.map(({ messageFingerprint: _, errorMessage: __, ...item }) => ({
      ...item,
      status: 'pending',
    })),
    noteFingerprint: undefined,
    noteSent: false,
  };
}

/** Other words are another message, also when the earlier ones have gone out. */
export function withNote(
  task: IncomingShareTask,
  text: string,
  fingerprint: string,
): IncomingShareTask {
  const note = text.slice(0, MAX_NOTE_LENGTH);
  if (note === task.note && task.noteFingerprint) return task;
  return { ...task, note, noteFingerprint: fingerprint, noteSent: false };
}

/** Null for what is no task, or breaks the limits. */
export function readShareTask(value: unknown): IncomingShareTask | null {
  const fields = asFields(value);
  const id = asText(fields.id);
  const createdAt = asNumber(fields.createdAt);
  const status = asOneOf(fields.status, STATUSES);
  const items = readItems(fields.items);
  if (!id || createdAt === undefined || !status || !items) return null;
  return {
    id,
    createdAt,
    status,
    items,
    source: readSource(fields.source),
    target: readTarget(fields.target),
    note: text(fields.note),
    noteFingerprint: text(fields.noteFingerprint),
    noteSent: fields.noteSent === true,
  };
}

function readItems(value: unknown): IncomingShareItem[] | null {
  const items = asList(value).map(readItem);
  try {
    return items.every(item => item !== null) ? validateIncomingShareItems(items) : null;
  } catch {
    return null;
  }
}

function readItem(value: unknown): IncomingShareItem | null {
  const fields = asFields(value);
  const [id, localUri, displayName, mimeType] = [
    fields.id,
    fields.localUri,
    fields.displayName,
    fields.mimeType,
  ].map(text);
  const size = asNumber(fields.size) ?? -1;
  const mediaKind = asOneOf(fields.mediaKind, MEDIA_KINDS);
  const status = asOneOf(fields.status, ITEM_STATUSES);
  if (!id || size < 0 || !mediaKind || !status) return null;
  if (localUri === undefined || displayName === undefined || mimeType === undefined) return null;
  return {
    id,
    localUri: currentPath(localUri),
    displayName,
    mimeType,
    size,
    mediaKind,
    status,
    content: text(fields.content),
    sourceType: text(fields.sourceType),
    messageFingerprint: text(fields.messageFingerprint),
    errorMessage: text(fields.errorMessage),
  };
}

function readSource(value: unknown): ShareSource | undefined {
  const { appId, appName, referrer, ...fields } = asFields(value);
  const platform = asOneOf(fields.platform, ['android', 'ios']);
  const entry = asOneOf(fields.entry, ['share_intent', 'share_extension']);
  if (!platform || !entry) return undefined;
  return { platform, entry, appId: text(appId), appName: text(appName), referrer: text(referrer) };
}

function readTarget(value: unknown): IncomingShareTarget | undefined {
  const fields = asFields(value);
  const [id, name] = [text(fields.id), text(fields.name)];
  const type = asOneOf(fields.type, ['single', 'group']);
  return id && type && name !== undefined
    ? { id, type, name, avatar: text(fields.avatar) }
    : undefined;
}

const text = (value: unknown) => (typeof value === 'string' ? value : undefined);
