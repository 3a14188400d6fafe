import { RefusedError } from '../../core/errors';
import { logWarn } from '../../core/log';
import type { CloudDocumentApi, CloudPlace } from '../cloudDocumentApi';
import type { CloudNode } from '../records';
import type { Writing } from './editorState';

export type CopyApi = Pick<
  CloudDocumentApi,
  'createFolder' | 'saveContent' | 'deleteNode' | 'permanentlyDelete'
>;

/** Where the server puts what has no other place. */
const OWN_SPACE: CloudPlace = { spaceId: '', parentId: null };

/** Where the readers of the original look; in one's own space where that may not be. */
export async function createBeside(
  api: Pick<CopyApi, 'createFolder'>,
  place: CloudPlace,
  name: string,
): Promise<CloudNode> {
  const request = { name, nodeType: 'DOCUMENT' } as const;
  try {
    return await api.createFolder({ ...place, ...request });
  } catch (error) {
    if (place === OWN_SPACE || !(error instanceof RefusedError)) throw error;
    return api.createFolder({ ...OWN_SPACE, ...request });
  }
}

/**
 * A copy takes two requests. When the second fails, the first has left an empty document: that is
 * taken back at once, or with the next attempt if the server can't be reached.
 */
export function copyMaker(api: CopyApi, place: CloudPlace = OWN_SPACE) {
  const leftEmpty = new Set<string>();

  async function takeBack(nodeId: string): Promise<void> {
    try {
      await api.deleteNode(nodeId);
      leftEmpty.delete(nodeId);
      await api.permanentlyDelete(nodeId);
    } catch (error) {
      logWarn('[CloudEditor] an empty copy stays', error);
    }
  }

  return async ({ title, contentJson }: Writing): Promise<CloudNode> => {
    const name = `${title}（副本）`;
    const copy = await createBeside(api, place, name);
    try {
      const written = { contentJson: JSON.stringify(contentJson), title: name };
      await api.saveContent(copy.id, { expectedRevision: '0', ...written });
      return copy;
    } catch (error) {
      leftEmpty.add(copy.id);
      throw error;
    } finally {
      for (const nodeId of leftEmpty) void takeBack(nodeId);
    }
  };
}
