/** Sends a share item by item, then its note, and records how far it got: a later run goes on there. */
import type { ExternalShare } from '../../core/messages/kinds';
import type { IncomingShareItem } from './shareItems';
import type { IncomingShareTask } from './shareTask';

export interface ShareSendHandlers {
  createFingerprint(item: IncomingShareItem): string;
  /** Rejects with a sentence for the user. */
  sendItem(item: IncomingShareItem, fingerprint: string): Promise<void>;
  sendNote(note: string): Promise<void>;
  updateItem(itemId: string, patch: Partial<IncomingShareItem>): Promise<void>;
  markNoteSent(): Promise<void>;
}

/** An item that fails holds up nothing behind it. Rejects when the progress can't be saved. */
export async function runShareSendSequence(
  task: IncomingShareTask,
  handlers: ShareSendHandlers,
): Promise<{ allItemsSent: boolean; noteSent: boolean }> {
  let allItemsSent = true;
  for (const item of task.items.filter(({ status }) => status !== 'sent')) {
    const messageFingerprint = item.messageFingerprint ?? handlers.createFingerprint(item);
    const mark = (status: IncomingShareItem['status'], errorMessage?: string) =>
      handlers.updateItem(item.id, { status, messageFingerprint, errorMessage });
    await mark('uploading');
    try {
      await handlers.sendItem(item, messageFingerprint);
      await mark('sent');
    } catch (error) {
      allItemsSent = false;
      await mark('failed', error instanceof Error ? error.message : '发送失败');
    }
  }

  if (task.noteSent || !task.note?.trim()) return { allItemsSent, noteSent: true };
  try {
    await handlers.sendNote(task.note);
    await handlers.markNoteSent();
    return { allItemsSent, noteSent: true };
  } catch {
    return { allItemsSent, noteSent: false };
  }
}

/** Says in a message where its content came from. What is undefined does not travel. */
export function createExternalShareExtra(
  { id, source }: IncomingShareTask,
  contentKind: string,
  sourceType: string | undefined,
  role: ExternalShare['role'],
): { externalShare: ExternalShare } {
  return {
    externalShare: {
      taskId: id,
      platform: source?.platform,
      entry: source?.entry,
      sourceAppId: source?.appId || undefined,
      sourceAppName: source?.appName || undefined,
      referrer: source?.referrer || undefined,
      contentKind,
      sourceType: sourceType || undefined,
      role,
    },
  };
}
