/** The document block by block: a long one can't be gone through whole at every key. */
import { Extension, type JSONContent } from '@tiptap/core';
import { Fragment, type Node } from '@tiptap/pm/model';
import { Plugin } from '@tiptap/pm/state';
import { memoized } from '../../../core/memoized';
import { LARGEST_DOCUMENT, limitBrokenBy, TOO_LARGE } from '../../document/limits';
import type { ContentChange } from '../pageMessages';
import { unpack } from './keeping';

/** Objects and lists around a block: the document, and its content. */
const DEPTH = 2;

/** As it is stored. */
export const storedBlock = memoized(
  (block: Node): JSONContent => unpack(block.type.schema, block.toJSON()),
);

const measured = memoized((block: Node) => {
  const stored = storedBlock(block);
  // It travels as a text within a text.
  const text = JSON.stringify(JSON.stringify(stored));
  return { brokenLimit: limitBrokenBy(stored, DEPTH), size: new TextEncoder().encode(text).length };
});

const sizeOf = (blocks: readonly Node[]) =>
  blocks.reduce((sum, block) => sum + measured(block).size, 0);
/** Of whole documents. */
const sizes = new WeakMap<Fragment, number>();

/** In words. What was there `before` is sound, and only its size counts. */
export function limitBrokenIn(after: Fragment, before = Fragment.empty): string | undefined {
  const { from, to, end } = differenceBetween(before, after);
  const added = after.content.slice(from, end);
  const size =
    (sizes.get(before) ?? sizeOf(before.content)) -
    sizeOf(before.content.slice(from, to)) +
    sizeOf(added);
  sizes.set(after, size);
  for (const block of added) {
    const { brokenLimit } = measured(block);
    if (brokenLimit) return brokenLimit;
  }
  return size > LARGEST_DOCUMENT ? TOO_LARGE : undefined;
}

/** No change goes through that could not be read back. */
export const limits = (onRefused: (reason: string) => void) =>
  Extension.create({
    name: 'limits',
    addProseMirrorPlugins: () => [
      new Plugin({
        filterTransaction({ docChanged, doc, before }) {
          const broken = docChanged ? limitBrokenIn(doc.content, before.content) : undefined;
          if (broken) onRefused(broken);
          return !broken;
        },
      }),
    ],
  });

/** Without a `before`, all of it. */
export function changeBetween(before: Fragment | undefined, after: Fragment): ContentChange {
  if (!before) return { from: 0, blocks: after.content.map(storedBlock) };
  const { from, to, end } = differenceBetween(before, after);
  return { from, to, blocks: after.content.slice(from, end).map(storedBlock) };
}

/** What both have at the beginning and at the end is left out: from `from` to `to`, or to `end`. */
function differenceBetween(before: Fragment, after: Fragment) {
  const shorter = Math.min(before.childCount, after.childCount);
  let from = 0;
  while (from < shorter && before.child(from) === after.child(from)) from += 1;
  let [to, end] = [before.childCount, after.childCount];
  while (to > from && end > from && before.child(to - 1) === after.child(end - 1)) {
    to -= 1;
    end -= 1;
  }
  return { from, to, end };
}
