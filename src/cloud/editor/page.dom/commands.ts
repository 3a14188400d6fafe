/** Carries out what the toolbar asks for, and says what it could ask for now. */
import { type ChainedCommands, type Editor, Extension } from '@tiptap/core';
import { Plugin, PluginKey, Selection, TextSelection, type Transaction } from '@tiptap/pm/state';
import { CellSelection, cellAround, inSameTable } from '@tiptap/pm/tables';
import {
  BLOCK_TOGGLES,
  type Command,
  MARK_TOGGLES,
  type PageState,
  type Step,
  type Toggle,
} from '../pageMessages';

const TOGGLES = [...MARK_TOGGLES, ...BLOCK_TOGGLES];
const STEPS: Step[] = ['undo', 'redo', 'lift', 'sink'];

export function carryOut(editor: Editor, command: Command): void {
  // The press was outside of the page, and typing goes on inside.
  editor.view.focus();
  add(editor.chain(), command, editor).scrollIntoView().run();
}

export function stateOf(editor: Editor): PageState {
  const can = (command: Command) => add(editor.can().chain(), command, editor).run();
  const { from, to } = editor.state.selection;
  const heading = editor.getAttributes('heading');
  return {
    selection: { from, to },
    active: TOGGLES.filter(name => editor.isActive(name)),
    possible: [
      ...TOGGLES.filter(payload => can({ type: 'toggle', payload })),
      ...STEPS.filter(type => can({ type })),
      ...(can({ type: 'toggle-heading', payload: 1 }) ? (['heading'] as const) : []),
    ],
    textAlign: editor.getAttributes('paragraph').textAlign ?? heading.textAlign ?? 'left',
    headingLevel: heading.level,
    activeLink: editor.getAttributes('link').href,
  };
}

function add(chain: ChainedCommands, command: Command, editor: Editor): ChainedCommands {
  switch (command.type) {
    case 'undo':
    case 'redo':
      return chain[command.type]();
    case 'lift':
      return chain.liftListItem(itemAt(editor));
    case 'sink':
      return chain.sinkListItem(itemAt(editor));
    case 'toggle':
      return toggle(chain, command.payload);
    case 'toggle-heading':
      return chain.toggleHeading({ level: command.payload });
    case 'set-text-align':
      return chain.setTextAlign(command.payload);
    case 'table-action': {
      const { payload } = command;
      if (payload === 'mergeCells') chain.command(({ tr }) => selectCells(tr, editor));
      if (payload !== 'deleteRow' && payload !== 'deleteColumn') return chain[payload]();
      // The last one takes its table along, which nothing else in the toolbar does.
      return chain.command(({ commands }) => commands[payload]() || commands.deleteTable());
    }
    case 'set-link': {
      const { href, selection } = command.payload;
      const link = chain.setTextSelection(selection).extendMarkRange('link');
      return (href ? link.setLink({ href }) : link.unsetLink()).setTextSelection(selection.from);
    }
    case 'set-image':
      return chain.setImage({ src: command.payload }).command(({ tr }) => {
        // A picture that stayed selected would be replaced by the next key.
        if (tr.selection.empty) return true;
        const { to, $to } = tr.selection;
        if (!$to.nodeAfter?.isTextblock) tr.insert(to, editor.schema.node('paragraph'));
        tr.setSelection(Selection.near(tr.doc.resolve(to)));
        return true;
      });
  }
}

function toggle(chain: ChainedCommands, name: Toggle): ChainedCommands {
  if (name === 'blockquote') return chain.toggleBlockquote();
  if (name === 'bulletList') return chain.toggleBulletList();
  if (name === 'orderedList') return chain.toggleOrderedList();
  return name === 'taskList' ? chain.toggleTaskList() : chain.toggleMark(name);
}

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

/** A finger can't select cells, only text from one to another. */
function selectCells(tr: Transaction, { state }: Editor): true {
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

/** Lists of both kinds may stand in each other: the innermost counts. */
const itemAt = ({ state }: Editor) =>
  state.selection.$from.node(-1)?.type.name === 'taskItem' ? 'taskItem' : 'listItem';
