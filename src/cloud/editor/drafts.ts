/** Text that the server doesn't have yet, kept on the device. Signing out leaves it in place. */
import { StorageUtils } from '../../core/device/keyValue';
import { logWarn } from '../../core/log';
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
  await adoptUnnamed(tenantId, userId).catch(error => logWarn('[CloudDrafts] not adopted', error));
  const beginning = cloudDraftKey(tenantId, userId, '');
  const keys = await keysFrom(beginning);
  const drafts = await Promise.all(keys.map(getCloudDrafts));
  return keys.flatMap((key, index) => {
    const [newest] = drafts[index] ?? [];
    return newest ? { nodeId: key.slice(beginning.length), title: newest.title } : [];
  });
}

/** Older versions didn't keep whose they are: they go to whoever looks for theirs first. */
async function adoptUnnamed(tenantId: string | null, userId: string): Promise<void> {
  const beginning = cloudDraftKey(tenantId, 'current-user', '');
  for (const key of await keysFrom(beginning)) {
    const own = cloudDraftKey(tenantId, userId, key.slice(beginning.length));
    await saveCloudDrafts(own, [...(await getCloudDrafts(own)), ...(await getCloudDrafts(key))]);
    await StorageUtils.remove(key);
  }
}

const keysFrom = async (beginning: string) =>
  (await StorageUtils.getAllKeys()).filter(key => key.startsWith(beginning));

/** Rejects when the device has no room for them. */
export const saveCloudDrafts = (key: string, [newest, ...earlier]: readonly CloudDraft[]) =>
  newest ? keyValue.setItem(key, JSON.stringify({ ...newest, earlier })) : StorageUtils.remove(key);

function readDraft(stored: unknown): CloudDraft | undefined {
  const fields = asFields(stored);
  const contentJson = asUmoDocument(fields.contentJson);
  const updatedAt = asNumber(fields.updatedAt) ?? 0;
  return contentJson && { contentJson, updatedAt, ...asTexts(fields, 'revision', 'title') };
}
