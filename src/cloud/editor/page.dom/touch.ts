/** What a finger and a phone's keyboard need, where the library counts on a mouse and on keys. */
import { type Editor, isAndroid } from '@tiptap/core';

export function followTouch(editor: Editor): void {
  // Android's Enter: the library lets the browser split the text, which tears a list out of its item.
  addEventListener('beforeinput', event => {
    const isEnter = event.inputType === 'insertParagraph' && event.cancelable;
    if (!isAndroid() || !isEnter || editor.view.composing) return;
    event.preventDefault();
    const key = new KeyboardEvent('keydown', { key: 'Enter' });
    editor.view.someProp('handleKeyDown', handle => handle(editor.view, key));
  });

  // A tap below a table or a picture: the library puts the caret there, and leaves the keyboard down.
  addEventListener('mousedown', ({ defaultPrevented, target }) => {
    if (defaultPrevented && !(target instanceof HTMLInputElement)) editor.view.focus();
  });

  // A tick is no writing: the library would go to the caret, often far away, and open the keyboard.
  addEventListener(
    'change',
    event => {
      const box = event.target;
      if (!editor.isEditable || !(box instanceof HTMLInputElement)) return;
      event.stopPropagation();
      const task = editor.view.posAtDOM(box, 0) - 1;
      editor.view.dispatch(editor.state.tr.setNodeAttribute(task, 'checked', box.checked));
    },
    true,
  );

  // By itself, the gap around a box would take the keyboard away from the text.
  for (const type of ['mousedown', 'click']) {
    addEventListener(
      type,
      event => {
        if (!(event.target instanceof HTMLLabelElement)) return;
        event.preventDefault();
        event.stopPropagation();
        if (type === 'click') event.target.control?.click();
      },
      true,
    );
  }

  let height = innerHeight;
  addEventListener('resize', () => {
    // The keyboard has come up. Who puts it away may be reading elsewhere.
    if (innerHeight < height && editor.isFocused) editor.commands.scrollIntoView();
    height = innerHeight;
  });
}
