/**
 * The loaded messages of a conversation as data, oldest first. Whatever changes them is a function
 * of what was there before.
 */

import { compareDecimal, extractPureUserId } from '../../core/ids';
import { readStoredMessage } from '../../core/messages/content';
import { asText } from '../../core/read';
import { timeOfStored } from '../../core/time/beijingTime';
import { withCurrentPath } from '../../im/messages/outgoingMessage';
import { isWebhookRobot } from '../../im/people/bots';
import { MessageLocalStatus, type MessageRow } from '../../storage';
import type { DisplayMessage } from '../displayMessage';

export type Timeline = readonly Entry[];

export interface Entry {
  /** As last read: the message changes with the database only where its row has changed. */
  row: MessageRow;
  message: DisplayMessage;
}

interface Person {
  avatar?: string;
  name?: string;
}

export interface People {
  ownId: string;
  own: Person;
  /** Missing in a group: there the list looks the members up itself. */
  peer?: Person;
}

/** Rows that are there already take the place of their older version. */
export function withRows(
  timeline: Timeline,
  rows: readonly MessageRow[],
  people: People,
): Timeline {
  const entries = new Map(timeline.map(entry => [entry.message.id, entry]));
  for (const row of rows) {
    entries.set(row.finger_print, entryOf(row, people, entries.get(row.finger_print)));
  }
  return withUploadsInOrder([...entries.values()].sort(byPlace));
}

export const without = (timeline: Timeline, messageIds: readonly string[]): Timeline => {
  const removed = new Set(messageIds);
  return timeline.filter(({ message }) => !removed.has(message.id));
};

export const withChanged = (
  timeline: Timeline,
  messageId: string,
  change: (message: DisplayMessage) => Partial<DisplayMessage>,
): Timeline =>
  timeline.map(entry => {
    const { message } = entry;
    return message.id === messageId
      ? { ...entry, message: { ...message, ...change(message) } }
      : entry;
  });

/** Shows other names and pictures of the same people. */
export const withPeople = (timeline: Timeline, people: People): Timeline =>
  timeline.map(entry => {
    const { message } = entry;
    return { ...entry, message: unlessSame({ ...message, ...senderOf(message, people) }, message) };
  });

/** The list to draw: the same one when it would show the same. */
export function messagesOf(
  timeline: Timeline,
  shown: readonly DisplayMessage[],
): readonly DisplayMessage[] {
  const isSame =
    shown.length === timeline.length && timeline.every(({ message }, at) => message === shown[at]);
  return isSame ? shown : timeline.map(({ message }) => message);
}

function entryOf(row: MessageRow, people: People, held?: Entry): Entry {
  if (held && SHOWN.every(column => row[column] === held.row[column])) {
    return { row, message: held.message };
  }
  return { row, message: unlessSame(readMessage(row, people), held?.message) };
}

const SHOWN = [
  'msg_from',
  'msg_type',
  'msg_content',
  'ext',
  'send_time',
  'server_id',
  'local_status',
  'is_recall',
] as const;

const unlessSame = (message: DisplayMessage, held: DisplayMessage | undefined) =>
  held && JSON.stringify(message) === JSON.stringify(held) ? held : message;

function readMessage(row: MessageRow, people: People): DisplayMessage {
  const body = withCurrentPath(readStoredMessage(row));
  const senderId = extractPureUserId(row.msg_from);
  const isMe = senderId === people.ownId;
  return {
    id: row.finger_print,
    ...(row.server_id && { serverId: row.server_id }),
    ...body,
    senderId,
    ...senderOf({ ...body, senderId, isMe }, people),
    isMe,
    // `send_time` has whole seconds; a sequence of our own is the very moment of sending.
    timestamp: isOnItsWay(row) ? Number(row.msg_seq) : timeOfStored(row.send_time),
    status: STATUS.get(row.local_status) ?? 'sending',
  };
}

const isOnItsWay = (row: MessageRow) => row.seq_local === 1 && !STATUS.has(row.local_status);

const STATUS = new Map<number, DisplayMessage['status']>([
  [MessageLocalStatus.COMPLETED, 'sent'],
  [MessageLocalStatus.FAILED, 'failed'],
]);

function senderOf(
  { senderId, isMe, extra }: Pick<DisplayMessage, 'senderId' | 'isMe' | 'extra'>,
  { own, peer }: People,
) {
  // A robot is no member that could be looked up: each of its messages says who it is.
  if (isWebhookRobot(senderId)) {
    return { senderAvatar: asText(extra?.senderAvatar), senderName: asText(extra?.senderName) };
  }
  const sender = isMe ? own : peer;
  return { senderAvatar: sender?.avatar, senderName: sender?.name };
}

/** As the database orders them, save what has no place yet. */
const byPlace = (one: Entry, other: Entry) => {
  const { row: a } = one;
  const { row: b } = other;
  return (
    Number(isUnplaced(one)) - Number(isUnplaced(other)) ||
    compareText(a.send_time, b.send_time) ||
    a.seq_local - b.seq_local ||
    compareDecimal(a.msg_seq ?? '', b.msg_seq ?? '') ||
    compareDecimal(a.id, b.id)
  );
};

const START = Date.now();

/** What an earlier start has left may never get a place. */
const isWaiting = ({ row }: Entry) =>
  row.seq_local === 1 &&
  row.local_status !== MessageLocalStatus.FAILED &&
  Number(row.msg_seq) >= START;
const isUpload = (entry: Entry) => isWaiting(entry) && entry.message.extra?.uploading === true;

/**
 * The server dates a message when it gets it, which is later than it was written: the first of
 * several would jump below the others.
 */
const isUnplaced = (entry: Entry) => isWaiting(entry) && !isUpload(entry);

/**
 * An upload can take minutes: below all that the server has, it would push the answers out of sight.
 * It stands below what its sender wrote before it, however late that is dated.
 */
function withUploadsInOrder(timeline: Entry[]): Timeline {
  for (const upload of timeline.filter(isUpload).reverse()) {
    const at = timeline.indexOf(upload);
    // The database numbers its rows as they come. What it doesn't have yet is newer.
    const isEarlier = ({ row }: Entry) =>
      row.id !== '' && compareDecimal(row.id, upload.row.id) < 0;
    const before = timeline.findLastIndex(
      entry => entry.message.isMe && !isUpload(entry) && isEarlier(entry),
    );
    if (before > at) timeline.splice(before, 0, ...timeline.splice(at, 1));
  }
  return timeline;
}

const compareText = (a: string, b: string) => (a === b ? 0 : a < b ? -1 : 1);
