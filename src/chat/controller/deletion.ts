import { logWarn } from '../../core/log';
import { getGlobalTCPManager } from '../../im/connection/coordinator';
import { deleteFromConversation } from '../../im/messages/deletions';
import { useMessageStore } from '../../im/messages/messageStore';
import type { Peer } from '../../im/messages/peer';
import { forgetUnstored } from '../../im/messages/unstored';
import { discardPickedCopy } from '../../media/pick/pickedCopy';
import type { DisplayMessage } from '../displayMessage';
import { messageApi } from './messageApi';

/**
 * For this user. A message that has not gone out yet never will. Of those to delete, `loaded` may lack
 * some: the list can begin anew while the user is asked.
 */
export async function deleteMessages(
  peer: Peer,
  messageIds: readonly string[],
  loaded: readonly DisplayMessage[],
): Promise<void> {
  const own = loaded.filter(({ id, isMe }) => isMe && messageIds.includes(id));
  const unsent = own.filter(({ status }) => status !== 'sent');
  for (const { id } of unsent) {
    forgetUnstored(id);
    // This ends its upload.
    useMessageStore.getState().clearUploadProgress(id);
  }
  await Promise.all([
    deleteFromConversation(peer, messageIds),
    ...unsent.map(({ id }) => getGlobalTCPManager().discardOutgoing(id)),
  ]);
  // What was uploaded is the cache's to clean up.
  for (const { content, extra } of unsent) if (extra?.uploading) void discardPickedCopy(content);
  for (const { id } of own) {
    messageApi
      .deleteMessage(id)
      .catch(error =>
        logWarn('[useMessages] deleteMessage API failed (local delete kept):', error),
      );
  }
}
