/**
 * A device without room stores no new messages. They wait on the server, but nothing shows, and
 * whoever waits for them has to know why: once, until they look at the app anew.
 */
import { onReturnToForeground } from '../../core/device/foreground';
import { explainWriteFailure } from '../../core/diskFull';
import { showAlert } from '../../platform/dialogs/alert';

let isTold = false;
onReturnToForeground(() => {
  isTold = false;
});

export function tellWhenFull(error: unknown): void {
  const reason = explainWriteFailure(error, '');
  if (!reason || isTold) return;
  isTold = true;
  showAlert('无法接收新消息', reason);
}
