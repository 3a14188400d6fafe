import { logWarn } from '../../core/log';
import type { CloudDocumentApi } from '../cloudDocumentApi';
import type { CloudNode } from '../records';
import type { Writing } from './editorState';

export type CopyApi = Pick<
  CloudDocumentApi,
  'createFolder' | 'saveContent' | 'deleteNode' | 'permanentlyDelete'
>;

/**
 * A copy takes two requests. When the second fails, the first has left an empty document: that is
 * taken back at once, or with the next attempt if the server can't be reached.
 */
export function copyMaker(api: CopyApi) {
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
    const copy = await api.createFolder({
      spaceId: '',
      parentId: null,
      name,
      nodeType: 'DOCUMENT',
    });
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
