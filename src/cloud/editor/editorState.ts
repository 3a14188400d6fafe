/** What becomes of an open document with each event. No event drops unsaved text unasked. */
import {
  comparableText,
  findUnsupportedUmoTypes,
  isSameDocument,
  type UmoDocument,
} from '../document/umo';
import type { CloudDraft } from './drafts';

export type EditorMode = 'preview' | 'edit';
export type SaveState = 'idle' | 'saving' | 'saved' | 'failed';

/** What a save sends. */
export type Writing = Omit<CloudDraft, 'updatedAt'>;

export interface EditorState extends Writing {
  mode: EditorMode;
  /** The server's drawing of what it has. */
  previewHtml: string;
  isUnsaved: boolean;
  save: SaveState;
  /** Others have saved since: the text can only become a copy. */
  hasConflict: boolean;
  /** Why the server did not take the text, in its words. Asking again may change nothing. */
  refusal: string;
  /** Neither restored nor dismissed yet; the first is on the banner. */
  offered: readonly CloudDraft[];
}

export type EditorEvent =
  | { type: 'edited'; contentJson: UmoDocument }
  | { type: 'renamed'; title: string }
  | { type: 'modeChosen'; mode: EditorMode }
  | { type: 'saveBegan' }
  | { type: 'saved'; sent: Writing; revision: string }
  | { type: 'foundStored'; sent: Writing; revision: string }
  | { type: 'saveFailed'; sent: Writing; isConflict: boolean; refusal?: string }
  | { type: 'successShown' }
  | { type: 'copied'; writing: Writing }
  | { type: 'draftRestored'; now: number }
  | { type: 'draftDismissed' }
  | { type: 'refreshed'; from: string; by: Writing; safeHtml: string }
  | { type: 'rewritten'; by: Writing; now: number }
  | { type: 'drawn'; revision: string; safeHtml: string };

const ACCEPTED = { hasConflict: false, refusal: '' };

export const openedState = (
  stored: Writing,
  previewHtml: string,
  drafts: readonly CloudDraft[],
): EditorState => ({
  ...stored,
  mode: 'preview',
  previewHtml,
  isUnsaved: false,
  save: 'idle',
  ...ACCEPTED,
  // Such a draft's save had arrived, and only the reply was lost.
  offered: drafts.filter(draft => !isStoredAs(draft, stored)),
});

export function applyEvent(state: EditorState, event: EditorEvent): EditorState {
  switch (event.type) {
    case 'edited':
      if (isSameDocument(event.contentJson, state.contentJson)) return state;
      return changed({ ...state, contentJson: event.contentJson });

    case 'renamed': {
      const title = event.title.trim();
      return title && title !== state.title ? changed({ ...state, title }) : state;
    }

    case 'modeChosen':
      return { ...state, mode: possibleMode(event.mode, state) };

    case 'saveBegan':
      return { ...state, save: 'saving' };

    case 'saved': {
      // A draft or the assistant's text has taken its place meanwhile.
      if (event.sent.revision !== state.revision) return { ...state, save: 'idle' };
      const isUnsaved = !isSameWriting(event.sent, state);
      return {
        ...state,
        revision: event.revision,
        isUnsaved,
        save: isUnsaved ? 'idle' : 'saved',
        ...ACCEPTED,
      };
    }

    case 'foundStored':
      return event.sent.revision === state.revision
        ? { ...state, revision: event.revision }
        : state;

    case 'saveFailed':
      if (event.sent.revision !== state.revision) return { ...state, save: 'idle' };
      return {
        ...state,
        save: 'failed',
        hasConflict: state.hasConflict || event.isConflict,
        refusal: event.refusal ?? state.refusal,
      };

    case 'successShown':
      return state.save === 'saved' ? { ...state, save: 'idle' } : state;

    case 'copied':
      // What was written while the copy was being made is only here.
      if (!isSameWriting(event.writing, state)) return state;
      return { ...state, isUnsaved: false, ...ACCEPTED };

    case 'draftRestored': {
      const [draft, ...offered] = state.offered;
      if (!draft) return state;
      // With its own revision: where others have saved since, it must not replace their text.
      return changed(replaced({ ...state, mode: 'edit', offered }, draft, event.now));
    }

    case 'draftDismissed':
      return { ...state, offered: state.offered.slice(1) };

    case 'refreshed':
      // What has been written or saved here meanwhile is newer.
      if (state.isUnsaved || state.revision !== event.from) return state;
      return {
        ...state,
        ...event.by,
        mode: possibleMode(state.mode, event.by),
        previewHtml: event.safeHtml,
        save: 'idle',
        ...ACCEPTED,
      };

    case 'rewritten':
      return replaced(state, event.by, event.now);

    case 'drawn':
      return event.revision === state.revision ? { ...state, previewHtml: event.safeHtml } : state;
  }
}

/** What must outlive the screen, and the app. */
export const draftsOf = (state: EditorState, now: number): readonly CloudDraft[] =>
  state.isUnsaved ? [{ ...writingOf(state), updatedAt: now }, ...state.offered] : state.offered;

export const writingOf = ({ contentJson, revision, title }: Writing): Writing => ({
  contentJson,
  revision,
  title,
});

const changed = (state: EditorState): EditorState => ({
  ...state,
  isUnsaved: true,
  save: state.save === 'saved' ? 'idle' : state.save,
});

/** What was unsaved is offered as a draft. */
const replaced = (state: EditorState, by: Writing, now: number): EditorState => ({
  ...state,
  ...writingOf(by),
  mode: possibleMode(state.mode, by),
  isUnsaved: false,
  save: state.save === 'saving' ? 'saving' : 'idle',
  ...ACCEPTED,
  offered: draftsOf(state, now),
});

const possibleMode = (mode: EditorMode, { contentJson }: Writing): EditorMode =>
  mode === 'edit' && findUnsupportedUmoTypes(contentJson).length === 0 ? 'edit' : 'preview';

const isSameWriting = (one: Writing, other: Writing) =>
  one.title === other.title && isSameDocument(one.contentJson, other.contentJson);

/** Whether the server has just this. */
export const isStoredAs = (writing: Writing, stored: Writing) =>
  writing.title === stored.title &&
  comparableText(writing.contentJson) === comparableText(stored.contentJson);
