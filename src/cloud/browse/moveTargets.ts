import type { CloudDocumentApi } from '../cloudDocumentApi';
import type { CloudNode } from '../records';

export interface MoveTarget {
  id: string;
  name: string;
  /** The names of the folders that it lies in, from the outermost on. */
  path: string[];
}

/** The server lists folders and files of all levels together, so every page is needed. */
export async function listAllNodes(api: CloudDocumentApi, spaceId: string): Promise<CloudNode[]> {
  const nodes: CloudNode[] = [];
  for (let pageNo = 1; ; pageNo += 1) {
    const { data, total } = await api.search({ spaceId, pageNo, pageSize: 200 });
    nodes.push(...data);
    if (data.length === 0 || nodes.length >= total) return nodes;
  }
}

/** The folders, each followed by those in it; without the moved node and what lies in that. */
export function moveTargets(nodes: readonly CloudNode[], movedId: string): MoveTarget[] {
  const folders = nodes.filter(({ nodeType }) => nodeType === 'FOLDER');
  const walk = (level: CloudNode[], path: string[]): MoveTarget[] =>
    level
      .filter(({ id }) => id !== movedId)
      .flatMap(({ id, name }) => {
        const inner = folders.filter(({ parentId }) => parentId === id);
        return [{ id, name, path }, ...walk(inner, [...path, name])];
      });
  const outermost = folders.filter(({ parentId }) => !folders.some(({ id }) => id === parentId));
  return walk(outermost, []);
}
