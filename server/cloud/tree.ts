/** The spaces, and the folders, documents and files in them. Nothing here asks for rights. */

import type { CloudNodeType, CloudPermissionEntry } from '../../src/cloud/records';
import { asText } from '../../src/core/read';
import { beijingTime } from '../../src/core/time/beijingTime';
import { shared } from '../feature';
import { nameOf } from '../people/people';
import { collection } from '../records/collection';
import { Refusal } from '../replies';

/** A user in a company, or by themselves: then the tenant is their id with a minus sign. */
export interface Caller {
  userId: string;
  tenantId: string;
}

export interface Space {
  id: string;
  tenantId: string;
  /** Of a team's space. What people read of any is its `titleOf`. */
  name: string;
  spaceType: 'PERSONAL' | 'TEAM';
  ownerId: string;
  /** A knowledge base is a team's space with a second id. */
  knowledgeBaseId?: string;
}

export interface Node {
  id: string;
  tenantId: string;
  spaceId: string;
  parentId: string | null;
  nodeType: CloudNodeType;
  name: string;
  ownerId: string;
  createdAt: number;
  updatedAt: number;
  grants: CloudPermissionEntry[];
  /** Only the node that was deleted has it; what lies in it is hidden with it. */
  isInBin?: boolean;
  file?: { url: string; mimeType: string; size: number };
}

/** Within each other. */
const MOST_FOLDERS = 30;

export type Place = Pick<Node, 'spaceId' | 'parentId'>;

export const treeOf = shared(({ database, accounts, nextId, now }) => {
  const spaces = collection<Space>(database, 'cloud_spaces', { owner: 'ownerId' });
  const nodes = collection<Node>(database, 'cloud_nodes', { owner: 'ownerId' });

  /** The node and the folders around it, from the inside out. */
  function lineOf(node: Node): Node[] {
    const line = [node];
    for (let at = nodes.get(node.parentId ?? ''); at; at = nodes.get(at.parentId ?? ''))
      line.push(at);
    return line;
  }

  const createSpace = (
    { userId: ownerId, tenantId }: Caller,
    space: Pick<Space, 'name' | 'spaceType' | 'knowledgeBaseId'>,
  ) => spaces.put({ id: nextId(), tenantId, ownerId, ...space });

  return {
    spaces,
    nodes,
    lineOf,
    createSpace,

    /** Whoever asks for a node's rights goes through all folders around it. */
    refuseTooDeep(parentId: string | null, levels = 0): void {
      const folder = nodes.get(parentId ?? '');
      const around = folder ? lineOf(folder).length : 0;
      if (around + levels > MOST_FOLDERS) throw new Refusal('000400', '文件夹层级过多');
    },

    isDeleted: (node: Node) => lineOf(node).some(({ isInBin }) => isInBin),

    /** Folders first, then by name. */
    childrenOf: ({ spaceId, parentId }: Place) =>
      nodes
        .find(
          node => node.spaceId === spaceId && node.parentId === parentId && !node.isInBin,
          spaceId,
        )
        .sort(inFolderOrder),

    /** What lies in it, level by level, deleted ones too. */
    levelsWithin(node: Node): Node[][] {
      const inSpace = nodes.find(({ spaceId }) => spaceId === node.spaceId, node.spaceId);
      const byFolder = Map.groupBy(inSpace, ({ parentId }) => parentId);
      const levels: Node[][] = [];
      let level = [node];
      for (;;) {
        level = level.flatMap(({ id }) => byFolder.get(id) ?? []);
        if (level.length === 0) return levels;
        levels.push(level);
      }
    },

    personalSpace(caller: Caller): Space {
      const { userId, tenantId } = caller;
      const [space] = spaces.find(
        one => one.spaceType === 'PERSONAL' && one.tenantId === tenantId && one.ownerId === userId,
        userId,
      );
      return space ?? createSpace(caller, { name: '', spaceType: 'PERSONAL' });
    },

    /** A personal space is called after its owner, by whatever name they go now. */
    titleOf: ({ spaceType, ownerId, name }: Space) =>
      spaceType === 'PERSONAL' ? `${nameOf(accounts, ownerId)}的空间` : name,

    createNode: (
      { userId: ownerId, tenantId }: Caller,
      node: Place & Pick<Node, 'nodeType' | 'name' | 'file'>,
    ) =>
      nodes.put({
        id: nextId(),
        tenantId,
        ownerId,
        createdAt: now(),
        updatedAt: now(),
        grants: [],
        ...node,
      }),
  };
});

/** Kept, since making one for each comparison takes forty times as long as comparing. */
const names = new Intl.Collator('zh', { numeric: true });

export const inFolderOrder = (one: Node, other: Node) =>
  Number(other.nodeType === 'FOLDER') - Number(one.nodeType === 'FOLDER') ||
  names.compare(one.name, other.name);

/** Room for the longest that a phone lets type, and "（副本）". */
const LONGEST_NAME = 255;

export function readName(given: unknown): string {
  const name = [...(asText(given)?.trim() ?? '')].slice(0, LONGEST_NAME).join('');
  if (!name) throw new Refusal('000400', '名称不能为空');
  return name;
}

const TYPE_CODES = { FOLDER: 1, DOCUMENT: 2, FILE: 3 };

export const showNode = (node: Node) => ({
  id: BigInt(node.id),
  tenantId: BigInt(node.tenantId),
  spaceId: BigInt(node.spaceId),
  parentId: node.parentId && BigInt(node.parentId),
  nodeType: TYPE_CODES[node.nodeType],
  name: node.name,
  ownerId: BigInt(node.ownerId),
  mimeType: node.file?.mimeType,
  fileSize: node.file?.size,
  currentOssKey: node.file?.url,
  createdAt: beijingTime(node.createdAt),
  updatedAt: beijingTime(node.updatedAt),
});
