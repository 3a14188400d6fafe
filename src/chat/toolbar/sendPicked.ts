import { ownUserId } from '../../auth/ownUser';
import { StorageUtils } from '../../core/device/keyValue';
import { logWarn } from '../../core/log';
import type { MessageExtra } from '../../core/messages/kinds';
import type { Peer } from '../../im/messages/peer';
import { wakeClassifier } from '../../media/moderation/demand';
import { type PickedFile, type PickedMedia, pickedBefore } from '../../media/pick/pick';
import { Line } from '../../media/upload/line';
import { sendMediaMessage } from '../../media/upload/sendMedia';
import type { Room } from '../roomContext';

type Picked = PickedMedia | PickedFile;

/** Where the conversation is kept that something is being picked for. */
const PICKING = 'picking-for';

interface Picking {
  userId: string;
  peer: Peer;
}

/** Sends what the person is picking, all of it at once. Each message says how it fares. */
export async function sendPicked(picking: Promise<Picked[] | Picked | null>, room: Room) {
  wakeClassifier();
  const { peer } = room;
  await StorageUtils.setObject(PICKING, { userId: ownUserId(), peer } satisfies Picking);
  const picked = await picking;
  void StorageUtils.remove(PICKING);
  send([picked ?? []].flat(), room.sendMedia);
}

/** Android may end the app behind its camera or album: the next start sends what was picked there. */
export async function sendPickedBefore(): Promise<void> {
  const picking = await StorageUtils.getObject<Picking>(PICKING);
  await StorageUtils.remove(PICKING);
  // Also what was meant for something else, which must not come with the next.
  const picked = await pickedBefore();
  if (picking?.userId !== ownUserId()) return;
  send(picked, media => sendMediaMessage(picking.peer, media));
}

function send(all: readonly Picked[], sendMedia: Room['sendMedia']): void {
  const line = new Line();
  for (const picked of all) {
    sendMedia({ localFile: picked.uri, kind: picked.kind, extra: extraOf(picked), line }).catch(
      error => logWarn(`[ChatRoomScreen] Send ${picked.kind} error:`, error),
    );
  }
}

function extraOf(picked: Picked): MessageExtra {
  if (picked.kind === 'image') return { width: picked.width, height: picked.height };
  const { uri: _uri, kind: _kind, ...extra } = picked;
  return extra;
}
