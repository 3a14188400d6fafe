/** The user's own label of a group. It shows at once, and is kept until the server has it too. */
import { ownUserId } from '../../auth/ownUser';
import { coalesced } from '../../core/async/coalesced';
import { syncEmitter } from '../../core/events';
import { logWarn } from '../../core/log';
import { sessionDAO } from '../../storage';
import { commonApi } from '../commonApi';
import { useGroupStore } from './groupStore';

/** For a group that has a conversation. */
export async function setGroupTag(groupId: string, tag: string): Promise<void> {
  await storeTag(groupId, tag);
  useGroupStore.getState().setGroupSetting(groupId, 'unsentTag', tag);
  sendGroupTags();
}

/** One run at a time, so that an older tag never arrives after a newer. What fails waits for the next. */
export const sendGroupTags = coalesced(async () => {
  for (const groupId of Object.keys(useGroupStore.getState().groupSettings)) {
    await sendTag(groupId).catch(error => logWarn('[GroupInfo] editSessionRemark failed:', error));
  }
});

async function sendTag(groupId: string): Promise<void> {
  const tag = unsentTagOf(groupId);
  const session = tag !== undefined && (await conversationOf(groupId));
  if (!session) return;
  await commonApi.editSessionRemark(session.id, tag);
  if (unsentTagOf(groupId) !== tag) return;
  useGroupStore.getState().setGroupSetting(groupId, 'unsentTag', undefined);
  // The server's list of conversations may have brought the former tag back meanwhile.
  await storeTag(groupId, tag);
}

async function storeTag(groupId: string, tag: string): Promise<void> {
  const session = await conversationOf(groupId);
  if (session) await sessionDAO.updateSessionRemark(session.id, tag);
  syncEmitter.emit('sessionsChanged');
}

const conversationOf = (groupId: string) => sessionDAO.getSessionByGroupId(ownUserId(), groupId);

const unsentTagOf = (groupId: string) => useGroupStore.getState().groupSettings[groupId]?.unsentTag;
