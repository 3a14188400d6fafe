/** Tells an open editor that the assistant has rewritten its document on the server. */
import { Emitter } from '../../core/async/emitter';
import type { UmoDocument } from '../document/umo';

export interface CloudDocumentAiUpdate {
  nodeId: string;
  contentJson: UmoDocument;
  revision: string;
  title: string;
  safeHtml?: string;
}

const updates = new Emitter<{ update: [CloudDocumentAiUpdate] }>();

export const subscribeCloudDocumentAiUpdate = (listener: (update: CloudDocumentAiUpdate) => void) =>
  updates.on('update', listener);

/** Everybody has heard it on return. False when nobody listens. */
export function emitCloudDocumentAiUpdate(update: CloudDocumentAiUpdate): boolean {
  const isHeard = updates.listenerCount('update') > 0;
  updates.emit('update', update);
  return isHeard;
}
