/** The editor page. It has nothing but what the app posts to it. */
import { Editor } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { EditorState } from '@tiptap/pm/state';
import { EMPTY_DOCUMENT, type UmoDocument } from '../../document/umo';
import type { FromPage, ToPage } from '../pageMessages';
import { carryOut, stateOf } from './commands';
import { extensions } from './extensions';
import { pack, unpack } from './keeping';

declare const ReactNativeWebView: { postMessage(text: string): void } | undefined;

/** Milliseconds between two reports for the toolbar. */
const STATE_PAUSE = 100;

const styleSheet = document.head.appendChild(document.createElement('style'));
styleSheet.dataset.tag = 'vey-cloud-document';

let given: { stored: UmoDocument; shown?: Node } = { stored: EMPTY_DOCUMENT };
let isReportDue = false;

const editor = new Editor({
  element: document.getElementById('root'),
  extensions,
  editable: false,
  editorProps: {
    attributes: ({ doc }) => ({
      role: 'textbox',
      'aria-label': '正文',
      'aria-multiline': 'true',
      class: doc.content.size === 2 && doc.firstChild?.isTextblock ? 'is-empty' : '',
    }),
    scrollMargin: 48,
    scrollThreshold: 24,
  },
  onUpdate: () => post({ type: 'content-update' }),
  onTransaction() {
    if (!isReportDue) setTimeout(reportState, STATE_PAUSE);
    isReportDue = true;
  },
});

function post(message: FromPage): void {
  const text = JSON.stringify(message);
  if (typeof ReactNativeWebView === 'undefined') parent.postMessage(text, '*');
  else ReactNativeWebView.postMessage(text);
}

function reportState(): void {
  isReportDue = false;
  if (given.shown) post({ type: 'stateUpdate', payload: stateOf(editor) });
}

/** With a new state: no change is reported, and undoing leads back to no other document. */
function show(stored: UmoDocument): void {
  try {
    const doc = editor.schema.nodeFromJSON(pack(editor.schema, stored));
    // What breaks the rules can be read, but editing would rearrange it.
    if (editor.isEditable) doc.check();
    editor.view.updateState(EditorState.create({ doc, plugins: editor.state.plugins }));
    given = { stored, shown: doc };
    reportState();
    post({ type: 'content-shown' });
  } catch {
    given = { stored };
    editor.setEditable(false, false);
    post({ type: 'content-refused' });
  }
}

/** Unchanged, it is the very text that came. */
const currentDocument = (): UmoDocument =>
  !given.shown || editor.state.doc.eq(given.shown)
    ? given.stored
    : { ...unpack(editor.schema, editor.getJSON()), type: 'doc' };

function receive(message: ToPage): void {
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

// The keyboard has come up.
addEventListener('resize', () => editor.isFocused && editor.commands.scrollIntoView());

post({ type: 'editor-ready' });
