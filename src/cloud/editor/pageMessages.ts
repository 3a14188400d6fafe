/** What the app and the editor page say to each other, each message as one JSON text. */
import type { UmoDocument } from '../document/umo';

export const MARK_TOGGLES = ['bold', 'italic', 'underline', 'strike', 'code'] as const;
export const BLOCK_TOGGLES = ['blockquote', 'bulletList', 'orderedList', 'taskList'] as const;

export type Toggle = (typeof MARK_TOGGLES)[number] | (typeof BLOCK_TOGGLES)[number];
export type Step = 'undo' | 'redo' | 'lift' | 'sink';
export type TextAlign = 'left' | 'center' | 'right' | 'justify';
type HeadingLevel = 1 | 2 | 3 | 4 | 5 | 6;
export type TableAction =
  | 'insertTable'
  | 'addRowAfter'
  | 'deleteRow'
  | 'addColumnAfter'
  | 'deleteColumn'
  | 'mergeCells'
  | 'splitCell';

interface Selection {
  from: number;
  to: number;
}

/** What the toolbar asks for. */
export type Command =
  | { type: Step }
  | { type: 'toggle'; payload: Toggle }
  | { type: 'toggle-heading'; payload: HeadingLevel }
  | { type: 'set-text-align'; payload: TextAlign }
  | { type: 'table-action'; payload: TableAction }
  /** An empty address removes the link. The selection may be gone once it has been typed. */
  | { type: 'set-link'; payload: { href: string; selection: Selection } }
  | { type: 'set-image'; payload: string };

export type ToPage =
  | Command
  | { type: 'set-content'; payload: UmoDocument }
  | { type: 'set-editable'; payload: boolean }
  | { type: 'set-style'; payload: string }
  | { type: 'get-json'; payload: number };

export interface PageState {
  selection: Selection;
  active: Toggle[];
  possible: (Toggle | Step | 'heading')[];
  textAlign: string;
  headingLevel?: HeadingLevel;
  /** The address of the link at the selection. */
  activeLink?: string;
}

/** The document's blocks from `from` up to `to`, or else to the end, have given way to others. */
export interface ContentChange {
  from: number;
  to?: number;
  blocks: readonly unknown[];
}

export type FromPage =
  | { type: 'editor-ready' | 'content-shown' | 'content-refused' }
  | { type: 'content-update'; payload: ContentChange }
  /** In words. The document is as it was. */
  | { type: 'change-refused'; payload: string }
  | { type: 'stateUpdate'; payload: PageState }
  | { type: 'send-json-back'; payload: { messageId: number; content: UmoDocument } }
  | { type: 'link-pressed'; payload: string };
