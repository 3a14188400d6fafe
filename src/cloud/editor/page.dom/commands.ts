/** Carries out what the toolbar asks for, and says what it could ask for now. */
import type { ChainedCommands, Editor } from '@tiptap/core';
import { Selection } from '@tiptap/pm/state';
import {
  BLOCK_TOGGLES,
  type Command,
  MARK_TOGGLES,
  type PageState,
  type Step,
  type Toggle,
} from '../pageMessages';
import { selectCells } from './cells';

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
    activeLink: linkAt(editor),
  };
}

/** Also right before and after its words, where a tap on an iPhone puts the caret. */
function linkAt(editor: Editor): string | undefined {
  const { empty, $from } = editor.state.selection;
  const marks = empty ? [$from.nodeAfter, $from.nodeBefore].flatMap(node => node?.marks ?? []) : [];
  const link = marks.find(({ type }) => type.name === 'link');
  return link?.attrs.href ?? editor.getAttributes('link').href;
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

/** Lists of both kinds may stand in each other: the innermost counts. */
const itemAt = ({ state }: Editor) =>
  state.selection.$from.node(-1)?.type.name === 'taskItem' ? 'taskItem' : 'listItem';
