import { logWarn } from '../../core/log';
import type { MessageExtra } from '../../core/messages/kinds';
import { wakeClassifier } from '../../media/moderation/demand';
import type { PickedFile, PickedMedia } from '../../media/pick/pick';
import { Line } from '../../media/upload/line';
import type { Room } from '../roomContext';

type Picked = PickedMedia | PickedFile;

/** Sends what the person is picking, all of it at once. Each message says how it fares. */
export async function sendPicked(picking: Promise<Picked[] | Picked | null>, room: Room) {
  wakeClassifier();
  const line = new Line();
  for (const picked of [(await picking) ?? []].flat()) {
    room
      .sendMedia({ localFile: picked.uri, kind: picked.kind, extra: extraOf(picked), line })
      .catch(error => logWarn(`[ChatRoomScreen] Send ${picked.kind} error:`, error));
  }
}

function extraOf(picked: Picked): MessageExtra {
  if (picked.kind === 'image') return { width: picked.width, height: picked.height };
  const { uri: _uri, kind: _kind, ...extra } = picked;
  return extra;
}
