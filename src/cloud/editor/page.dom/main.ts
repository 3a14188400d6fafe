/** The editor page. It has nothing but what the app posts to it. */
import './builtIns';
import { Editor } from '@tiptap/core';
import type { Fragment, Node, Slice } from '@tiptap/pm/model';
import { EditorState, Selection } from '@tiptap/pm/state';
import { asList } from '../../../core/read';
import { limitBrokenBy } from '../../document/limits';
import { EMPTY_DOCUMENT, type UmoDocument } from '../../document/umo';
import type { FromPage, ToPage } from '../pageMessages';
import { changeBetween, limitBrokenIn, limits, storedBlock } from './blocks';
import { selectionAsMade } from './cells';
import { insertPictures, plainText } from './clipboard';
import { carryOut, stateOf } from './commands';
import { extensions } from './extensions';
import { pack, unpack } from './keeping';
import { followTouch } from './touch';

declare const ReactNativeWebView: { postMessage(text: string): void } | undefined;

/** Milliseconds between two reports for the toolbar. */
const STATE_PAUSE = 100;

const styleSheet = document.head.appendChild(document.createElement('style'));
styleSheet.dataset.tag = 'vey-cloud-document';

let given: { stored: UmoDocument; shown?: Node } = { stored: EMPTY_DOCUMENT };
/** The blocks that the app has; none while those are others than the shown ones. */
let reported: Fragment | undefined;
/** Due for a change, which shows first. */
let report: ReturnType<typeof setTimeout> | undefined;
let isStateDue = false;
const refuse = (reason: string) => post({ type: 'change-refused', payload: reason });

const editor = new Editor({
  element: document.getElementById('root'),
  extensions: [...extensions, selectionAsMade, limits(refuse)],
  editable: false,
  editorProps: {
    // Fitting a giant table in would already freeze the page.
    handlePaste: (_view, { clipboardData }, slice) =>
      isRefused(slice) || (slice.size === 0 && insertPictures(editor, clipboardData)),
    handleDrop: (_view, _event, slice) => isRefused(slice),
    attributes: ({ doc }) => ({
      role: 'textbox',
      'aria-label': '正文',
      'aria-multiline': 'true',
      class: doc.content.size === 2 && doc.firstChild?.isTextblock ? 'is-empty' : '',
    }),
    scrollMargin: 48,
    scrollThreshold: 24,
    // The library's own text has up to eight line breaks between two items of a list.
    clipboardTextSerializer: ({ content }) => plainText(content, '\n'),
  },
  onUpdate() {
    report ??= setTimeout(reportChange);
  },
  onTransaction() {
    if (!isStateDue) setTimeout(reportState, STATE_PAUSE);
    isStateDue = true;
  },
});

function post(message: FromPage): void {
  const text = JSON.stringify(message);
  if (typeof ReactNativeWebView === 'undefined') parent.postMessage(text, '*');
  else ReactNativeWebView.postMessage(text);
}

function isRefused({ content }: Slice): boolean {
  const broken = limitBrokenIn(content);
  if (broken) refuse(broken);
  return broken !== undefined;
}

function reportChange(): void {
  clearTimeout(report);
  report = undefined;
  const { content } = editor.state.doc;
  post({ type: 'content-update', payload: changeBetween(reported, content) });
  reported = content;
}

function reportState(): void {
  isStateDue = false;
  if (given.shown) post({ type: 'stateUpdate', payload: stateOf(editor) });
}

/** With a new state: no change is reported, and undoing leads back to no other document. */
function show(stored: UmoDocument): void {
  try {
    const broken = limitBrokenBy(stored);
    if (broken) throw new RangeError(broken);
    const doc = editor.schema.nodeFromJSON(pack(editor.schema, stored));
    // What breaks the rules can be read, but editing would rearrange it.
    if (editor.isEditable) doc.check();
    const { plugins } = editor.state;
    const selection = given.shown && caretIn(doc);
    editor.view.updateState(EditorState.create({ doc, plugins, selection }));
    given = { stored, shown: doc };
    reported = blocksIn(given);
    reportState();
    post({ type: 'content-shown' });
  } catch {
    given = { stored };
    editor.setEditable(false, false);
    post({ type: 'content-refused' });
  }
}

/** It stays with its words, whatever others have written before them. */
function caretIn(doc: Node): Selection {
  const { doc: former, selection } = editor.state;
  const end = former.content.findDiffEnd(doc.content);
  const moved = end && selection.head >= end.a ? end.b - end.a : 0;
  return Selection.near(doc.resolve(Math.min(selection.head + moved, doc.content.size)));
}

/** An empty text that was stored, say, is not shown. */
const blocksIn = ({ stored, shown }: typeof given) =>
  asList(stored.content).length === shown?.childCount ? shown.content : undefined;

/** Unchanged, it is the very text that came. */
function currentDocument(): UmoDocument {
  const { doc, schema } = editor.state;
  if (!given.shown || doc.eq(given.shown)) {
    reported = blocksIn(given);
    return given.stored;
  }
  reported = doc.content;
  const root = unpack(schema, { type: 'doc', attrs: doc.attrs });
  return { ...root, type: 'doc', content: doc.children.map(storedBlock) };
}

function receive(message: ToPage): void {
  // The app must know what was typed before it asks for anything.
  if (report) reportChange();
  if (message.type === 'set-content') show(message.payload);
  else if (message.type === 'set-editable') editor.setEditable(message.payload, false);
  else if (message.type === 'set-style') styleSheet.textContent = message.payload;
  else if (message.type === 'get-json') {
    const payload = { messageId: message.payload, content: currentDocument() };
    post({ type: 'send-json-back', payload });
  } else if (editor.isEditable) carryOut(editor, message);
}

// Android tells the document, everybody else the window. On a phone the message has no source.
addEventListener(
  'message',
  ({ source, data }) => {
    if (!source || source === parent) receive(JSON.parse(data));
  },
  true,
);

addEventListener('click', event => {
  const link = event.target instanceof Element ? event.target.closest('a') : null;
  if (!link) return;
  event.preventDefault();
  if (!editor.isEditable) post({ type: 'link-pressed', payload: link.getAttribute('href') ?? '' });
});

followTouch(editor);
post({ type: 'editor-ready' });
