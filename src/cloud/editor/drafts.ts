/** Text that the server doesn't have yet, kept on the device. Signing out leaves it in place. */
import { StorageUtils } from '../../core/device/keyValue';
import { asFields, asList, asNumber, asTexts } from '../../core/read';
import { keyValue } from '../../platform/storage/keyValue';
import { asUmoDocument, type UmoDocument } from '../document/umo';

export interface CloudDraft {
  contentJson: UmoDocument;
  /** The one that the writing began from. */
  revision: string;
  title: string;
  /** Epoch milliseconds. */
  updatedAt: number;
}

export const cloudDraftKey = (tenantId: string | null, userId: string, nodeId: string) =>
  `cloud-doc-draft:${tenantId ?? ''}:${userId}:${nodeId}`;

/** The newest first. There are several when somebody writes on without answering an offer. */
export async function getCloudDrafts(key: string): Promise<CloudDraft[]> {
  const newest = asFields(await StorageUtils.getObject(key));
  return [newest, ...asList(newest.earlier)].flatMap(draft => readDraft(draft) ?? []);
}

export interface DraftedDocument {
  nodeId: string;
  title: string;
}

/** All that this person has not saved in this tenant. */
export async function findCloudDrafts(
  tenantId: string | null,
  userId: string,
): Promise<DraftedDocument[]> {
  const beginning = cloudDraftKey(tenantId, userId, '');
  const keys = (await StorageUtils.getAllKeys()).filter(key => key.startsWith(beginning));
  const drafts = await Promise.all(keys.map(getCloudDrafts));
  return keys.flatMap((key, index) => {
    const [newest] = drafts[index] ?? [];
    return newest ? { nodeId: key.slice(beginning.length), title: newest.title } : [];
  });
}

/**
 * Older versions didn't keep whose they are: they go to whoever opens the document next. Asked only
 * once it has opened, since not everybody may read it.
 */
export async function adoptUnnamedDrafts(own: string): Promise<void> {
  const unnamed = own.replace(/[^:]*(?=:[^:]*$)/, 'current-user');
  const drafts = await getCloudDrafts(unnamed);
  if (drafts.length === 0) return;
  await saveCloudDrafts(own, [...(await getCloudDrafts(own)), ...drafts]);
  await StorageUtils.remove(unnamed);
}

/** Rejects when the device has no room for them. */
export const saveCloudDrafts = (key: string, [newest, ...earlier]: readonly CloudDraft[]) =>
  newest ? keyValue.setItem(key, JSON.stringify({ ...newest, earlier })) : StorageUtils.remove(key);

function readDraft(stored: unknown): CloudDraft | undefined {
  const fields = asFields(stored);
  const contentJson = asUmoDocument(fields.contentJson);
  const updatedAt = asNumber(fields.updatedAt) ?? 0;
  return contentJson && { contentJson, updatedAt, ...asTexts(fields, 'revision', 'title') };
}
