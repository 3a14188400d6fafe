/** What documents say now, and what they said before. */
import { limitBrokenBy } from '../../src/cloud/document/limits';
import { EMPTY_DOCUMENT, parseUmoDocument } from '../../src/cloud/document/umo';
import { STALE_REVISION } from '../../src/cloud/records';
import { nextTurn } from '../beside/turns';
import { shared } from '../feature';
import { collection } from '../records/collection';
import { Refusal } from '../replies';
import { partsIn, plainTextOf } from './render';
import { type Node, treeOf } from './tree';

export interface Text {
  /** The node's, or the version's. */
  id: string;
  revision: number;
  title: string;
  contentJson: string;
  plainText: string;
  lastEditorId?: string;
}

export interface Version extends Text {
  versionNo: number;
  versionName?: string;
  versionType: 'MANUAL' | 'AUTO';
  createdAt: number;
}

interface History {
  /** The node's. */
  id: string;
  /** The newest first. */
  versionIds: string[];
  /** Those that somebody made. Older records don't tell. */
  byHand?: string[];
  /** The `versionNo` of the newest. Older records don't tell. */
  newest?: number;
}

interface Written extends Pick<Text, 'title' | 'contentJson'> {
  /** Where it is known already. */
  plainText?: string;
  /** The one that was changed: another may have come since. */
  expectedRevision?: string;
}

/** Its size is bounded where it is sent; it is kept here twice, also as plain text. */
const LARGEST = Number.POSITIVE_INFINITY;
/** Older ones go, unless somebody made them by hand. */
const KEPT_VERSIONS = 50;

/** Some hundred thousand lines. Each reading goes through all of them. */
const MOST_PARTS = 200_000;

/**
 * The plain text of what is to be written. Refuses what could not be read back. With a large document,
 * each step takes a while.
 */
export async function readWords(contentJson: string): Promise<string> {
  const document = parseUmoDocument(contentJson);
  if (!document) throw new Refusal('000400', '文档内容无效或层级过深');
  await nextTurn();
  const broken = limitBrokenBy(document);
  if (broken) throw new Refusal('000400', broken);
  await nextTurn();
  if (partsIn(document) > MOST_PARTS) throw new Refusal('000413', '文档过大，无法保存');
  const words = plainTextOf(document);
  await nextTurn();
  return words;
}

export const documentsOf = shared(context => {
  const { database, changes, nextId, now } = context;
  const texts = collection<Text>(database, 'cloud_texts', { largest: LARGEST });
  const versions = collection<Version>(database, 'cloud_versions', { largest: LARGEST });
  /** By node, the newest first: versions are too large to be searched through. */
  const histories = collection<History>(database, 'cloud_histories');
  const versionIdsOf = (nodeId: string) => histories.get(nodeId)?.versionIds ?? [];

  const textOf = ({ id, name }: Node): Text =>
    texts.get(id) ?? {
      id,
      revision: 0,
      title: name,
      contentJson: JSON.stringify(EMPTY_DOCUMENT),
      plainText: '',
    };

  const isByHand = (id: string) => versions.get(id)?.versionType === 'MANUAL';

  function addVersion(
    text: Text,
    kind: Pick<Version, 'versionType' | 'versionName'>,
    createdAt = now(),
  ): Version {
    const history: History = histories.get(text.id) ?? { id: text.id, versionIds: [] };
    const { versionIds: earlier, byHand = earlier.filter(isByHand) } = history;
    const { newest = versions.get(earlier[0] ?? '')?.versionNo ?? 0 } = history;
    const versionNo = newest + 1;
    const version = versions.put({ ...text, ...kind, id: nextId(), versionNo, createdAt });
    const outdated = earlier.slice(KEPT_VERSIONS - 1).filter(id => !byHand.includes(id));
    for (const id of outdated) versions.remove(id);
    histories.put({
      id: text.id,
      versionIds: [version.id, ...earlier.filter(id => !outdated.includes(id))],
      byHand: kind.versionType === 'MANUAL' ? [version.id, ...byHand] : byHand,
      newest: versionNo,
    });
    return version;
  }

  return {
    textOf,
    addVersion,
    /** One at a time, since each is as large as the document. */
    *versionsOf(node: Node): Generator<Version> {
      for (const id of versionIdsOf(node.id)) {
        const version = versions.get(id);
        if (version) yield version;
      }
    },

    versionOf: (node: Node, id: string) =>
      versionIdsOf(node.id).includes(id) ? versions.get(id) : undefined,

    /** The title is also the node's name. */
    write(node: Node, lastEditorId: string, written: Written, at = now()): Text {
      const { title, contentJson, expectedRevision } = written;
      const plainText = written.plainText ?? plainTextOf(parseUmoDocument(contentJson) ?? {});
      const before = textOf(node);
      if (expectedRevision !== undefined && expectedRevision !== String(before.revision)) {
        throw new Refusal(STALE_REVISION, '文档已在其他设备更新');
      }
      // A new revision for the same text would only make a conflict for whoever else is writing.
      if (before.title === title && before.contentJson === contentJson) return before;
      const revision = before.revision + 1;
      return changes.run(() => {
        const text = texts.put({
          id: node.id,
          revision,
          title,
          contentJson,
          plainText,
          lastEditorId,
        });
        treeOf(context).nodes.put({ ...node, name: title, updatedAt: at });
        addVersion(text, { versionType: 'AUTO' }, at);
        return text;
      });
    },

    erase(nodeId: string): void {
      for (const id of versionIdsOf(nodeId)) versions.remove(id);
      histories.remove(nodeId);
      texts.remove(nodeId);
    },
  };
});
