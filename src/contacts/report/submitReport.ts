import { userApi } from '../../auth/userApi';
import { RefusedError } from '../../core/errors';
import { friendApi } from '../../im/people/friendApi';
import type { PickedPhoto } from '../../media/pick/pick';
import { discardPickedCopy } from '../../media/pick/pickedCopy';
import { uploadFile } from '../../media/upload/upload';

export const MAX_EVIDENCE = 3;

/** The server knows each by its place. */
export const REASONS = ['垃圾广告', '骚扰信息', '色情内容', '欺诈行为', '其他'];

export type Evidence = Pick<PickedPhoto, 'uri' | 'fileName' | 'mimeType'>;

interface Report {
  userId: string;
  type: number;
  source: number;
  reasonType: number;
  note: string;
  evidence: readonly Evidence[];
}

export async function submitReport({ userId, note, evidence, ...report }: Report): Promise<void> {
  // First, so that no picture is uploaded for a report that can't be made.
  const id = (await friendApi.getFriendBasicProfile(userId))?.id ?? '';
  if (!/^\d+$/.test(id)) throw new RefusedError('投诉对象无效');

  const addresses: string[] = [];
  for (const { uri, fileName, mimeType = 'image/jpeg' } of evidence) {
    const name = fileName || `report-${Date.now()}.jpg`;
    addresses.push(await uploadFile({ uri, name, type: mimeType }));
  }
  await userApi.editReport({
    ...report,
    // As a number, a long id would name somebody else.
    relateId: Number.isSafeInteger(Number(id)) ? Number(id) : id,
    customReason: note.trim() || undefined,
    evidenceImages: addresses.length > 0 ? addresses : undefined,
  });
  for (const { uri } of evidence) void discardPickedCopy(uri);
}
