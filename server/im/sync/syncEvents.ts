/** The events of delta synchronisation, as JSON texts. */

import type { SQLOutputValue } from 'node:sqlite';
import { toJson } from '../../replies';
import { PAGE_LENGTH } from '../chat/messages';
import type { ConversationRecord } from '../conversations/conversations';

/** A message or a conversation, whole. */
export interface SyncRecord {
  type: 'MESSAGE' | 'SESSION';
  key: string;
  json: string;
}

/** Of a row with the columns `fingerprint` and `json`. */
export const messageRecord = (row: Record<string, SQLOutputValue>): SyncRecord => ({
  type: 'MESSAGE',
  key: String(row.fingerprint),
  json: String(row.json),
});

export const conversationRecord = (record: ConversationRecord): SyncRecord => ({
  type: 'SESSION',
  key: conversationKey(record),
  json: toJson(record),
});

export const event = (eventType: string, entityKey: string, payload: string): string =>
  `{"eventType":"${eventType}","entityKey":${JSON.stringify(entityKey)},"payload":${payload}}`;

/** One event, or several with a piece of the record each when it is longer than `chunkSize`. */
export function upsertEvents({ type, key, json }: SyncRecord, chunkSize: number): string[] {
  if (json.length <= chunkSize) return [event(`${type}_UPSERT`, key, json)];
  const chunkCount = Math.ceil(json.length / chunkSize);
  return Array.from({ length: chunkCount }, (_, chunkIndex) => {
    const data = json.slice(chunkIndex * chunkSize, (chunkIndex + 1) * chunkSize);
    const chunk = { entityType: type, entityKey: key, chunkIndex, chunkCount, data };
    return event('SNAPSHOT_CHUNK', key, JSON.stringify(chunk));
  });
}

const conversationKey = ({ userId, friendId, groupId }: ConversationRecord) =>
  groupId === undefined ? `single:${userId}-${friendId}` : `group:${groupId}`;

export class EventPage {
  readonly events: string[] = [];
  private length = 0;

  constructor(private readonly limit: number) {}

  get isFull(): boolean {
    return this.events.length >= this.limit || this.length >= PAGE_LENGTH;
  }

  add(...events: string[]): void {
    this.events.push(...events);
    for (const { length } of events) this.length += length;
  }
}
