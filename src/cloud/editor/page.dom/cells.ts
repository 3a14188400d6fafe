/** A finger can't select the cells of a table, only text from one to another: that stands for them. */
import { type Editor, Extension } from '@tiptap/core';
import {
  Plugin,
  PluginKey,
  type Selection,
  TextSelection,
  type Transaction,
} from '@tiptap/pm/state';
import { CellSelection, cellAround, inSameTable } from '@tiptap/pm/tables';

const asMade = new PluginKey<Selection>('selectionAsMade');

/** The table library pulls a selection that ends in an empty cell back into the one where it began. */
export const selectionAsMade = Extension.create({
  name: 'selectionAsMade',
  addProseMirrorPlugins: () => [
    new Plugin<Selection>({
      key: asMade,
      state: {
        init: (_, { selection }) => selection,
        apply(tr, made) {
          const isPulled = tr.getMeta('appendedTransaction') !== undefined;
          const isNew = (tr.selectionSet || tr.docChanged) && !isPulled;
          return isNew ? tr.selection : made.map(tr.doc, tr.mapping);
        },
      },
    }),
  ],
});

/** Those across which text is selected, if any is. */
export function selectCells(tr: Transaction, { state }: Editor): true {
  const { $from, $to } = asMade.getState(state) ?? tr.selection;
  const first = cellAround($from);
  const last = cellAround($to);
  const isAcross = first && last && first.pos !== last.pos && inSameTable(first, last);
  // A triple click reaches the next cell too, but none of its words.
  const isMeant = $to.parentOffset > 0 || $to.parent.childCount === 0;
  if (isAcross && isMeant && tr.selection instanceof TextSelection) {
    tr.setSelection(new CellSelection(first, last));
  }
  return true;
}
