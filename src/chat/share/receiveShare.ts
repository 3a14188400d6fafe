/** Turns what the system hands over into a stored task, with copies of its files. */
import { explain } from '../../core/errors';
import { logWarn } from '../../core/log';
import { getCurrentRouteSnapshot } from '../../core/navigation/navigation';
import { asFields } from '../../core/read';
import { findGroup } from '../../im/groups/groupStore';
import { isBotSession } from '../../im/people/bots';
import { findFriend } from '../../im/people/friendStore';
import { withoutHeic } from '../../media/pick/jpeg';
import { showAlert } from '../../platform/dialogs/alert';
import type { Share, SharedThing } from '../../platform/sharing/sharedContent.types';
import { files } from '../../platform/storage/files';
import { toFileUri } from '../../platform/storage/paths';
import { uuid } from '../../platform/system/crypto';
import { titleOf } from '../room/conversation';
import { chatRoutes } from '../routes';
import { type IncomingShareItem, validateIncomingShareItems } from './shareItems';
import { useIncomingShareStore } from './shareStore';
import type { IncomingShareTarget } from './shareTask';
import { folderOf } from './storedShares';

/** False when nothing of it can be sent. The user is told what is left out, and why. */
export async function receiveShare({ things, source }: Share): Promise<boolean> {
  const id = uuid();
  // In a browser it was dropped or pasted right there.
  const target = source ? undefined : openChat();
  try {
    const items: IncomingShareItem[] = [];
    const unreadable: string[] = [];
    for (const [place, item] of validateIncomingShareItems(things.map(itemOf)).entries()) {
      const kept = await withCopy(item, things[place], folderOf(id));
      if (kept) items.push(kept);
      else unreadable.push(item.displayName);
    }
    if (unreadable.length > 0) showAlert('以下文件无法读取', unreadable.join('\n'));
    if (items.length === 0) return false;
    // Again with the true sizes: not every app says how large its files are.
    validateIncomingShareItems(items);
    const { addTask } = useIncomingShareStore.getState();
    await addTask({ id, createdAt: Date.now(), status: 'pending', items, source, target });
    return true;
  } catch (error) {
    logWarn('[share] Not taken:', error);
    showAlert('无法分享', explain(error, '保存分享内容失败，请重试'));
    await files.remove(folderOf(id)).catch(() => {});
    return false;
  }
}

/** The chat in front, if things can be sent there. */
function openChat(): IncomingShareTarget | undefined {
  const route = getCurrentRouteSnapshot();
  // While what came just before is being confirmed, that hides the chat.
  if (route?.name === 'ShareConversationPicker')
    return useIncomingShareStore.getState().activeTask?.target;
  const room = route?.name === 'ChatRoom' && chatRoutes.ChatRoom.read(asFields(route.params));
  if (!room || isBotSession(room.sessionId)) return undefined;
  const { sessionId: id, isGroup = false, name = '' } = room;
  const [friend, group] = [findFriend(id), findGroup(id)];
  return {
    id,
    type: isGroup ? 'group' : 'single',
    name: titleOf({ peer: { id, isGroup }, name }, { friend, group, memberCount: 0 }),
    avatar: (isGroup ? group : friend)?.avatar,
  };
}

function itemOf(thing: SharedThing, place: number): IncomingShareItem {
  const item = { id: String(place + 1), localUri: '', status: 'pending' } as const;
  return 'text' in thing
    ? {
        ...item,
        mediaKind: 'text',
        content: thing.text,
        displayName: '',
        mimeType: 'text/plain',
        size: 0,
      }
    : {
        ...item,
        mediaKind: 'file',
        displayName: thing.name,
        mimeType: thing.mimeType,
        size: thing.size,
      };
}

/** Null when the file is gone or can't be read. */
async function withCopy(item: IncomingShareItem, thing: SharedThing | undefined, folder: string) {
  if (!thing || 'text' in thing) return item;
  // The other app chose the name: no more than a plain ending of it gets into the path.
  const path = `${folder}/${item.id}${/\.\w{1,10}$/.exec(item.displayName)?.[0] ?? ''}`;
  try {
    await thing.saveAs(path);
    const { size } = await files.stat(path);
    const { displayName: name, mimeType } = item;
    const copy = await withoutHeic({ path, name, mimeType, size });
    return {
      ...item,
      localUri: toFileUri(copy.path),
      displayName: copy.name ?? name,
      mimeType: copy.mimeType ?? mimeType,
      size: copy.size ?? size,
    };
  } catch (error) {
    logWarn('[share] Failed to copy a file:', error);
    return null;
  }
}
