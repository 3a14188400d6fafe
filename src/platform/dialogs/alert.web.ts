/**
 * The system's alert for a browser: a native <dialog>, which stands above everything else, keeps the
 * focus and needs no React. Colours come from the theme's CSS variables, see `style`.
 */

import { rememberFocus } from '../input/focus';
import { ignoreSecondClick } from '../input/secondClick';
import { onBackPress } from '../screen/backButton';
import type { AlertButton } from './alert.types';
import { queueAlerts } from './alertQueue';

export const showAlert = queueAlerts((alert, onClosed) => {
  addStyle();
  const returnFocus = rememberFocus();
  const press = (button: AlertButton) => {
    dialog.close();
    dialog.remove();
    ignoreSecondClick();
    returnFocus();
    restoreCaret();
    allowBack();
    onClosed(button);
  };
  const goBack = () => {
    // A notice with one button leaves nothing to decide.
    const way = alert.buttons.length === 1 ? alert.buttons[0] : alert.cancel;
    if (way) press(way);
    return true;
  };
  const allowBack = onBackPress(goBack);
  const dialog = document.createElement('dialog');
  dialog.className = 'alert';
  dialog.setAttribute('role', 'alertdialog');
  dialog.setAttribute('aria-label', alert.title);
  dialog.append(element('h2', alert.title));
  if (alert.message) dialog.append(element('p', alert.message));

  const row = element('div', '');
  // Three stand below each other.
  row.className = alert.buttons.length > 2 ? 'column' : 'row';
  for (const button of alert.buttons) {
    const control = element('button', button.text);
    control.className = button.style ?? 'default';
    control.onclick = () => press(button);
    row.append(control);
  }
  dialog.append(row);
  dialog.oncancel = event => event.preventDefault();
  dialog.onkeydown = event => {
    if (event.key !== 'Escape') return;
    event.preventDefault();
    if (!event.repeat) goBack();
  };
  document.body.append(dialog);
  dialog.showModal();
  ignoreSecondClick();
  // One Enter too many must destroy nothing.
  const isDangerous = alert.buttons.at(-1)?.style === 'destructive';
  row.querySelector<HTMLElement>(isDangerous ? '.cancel' : ':last-child')?.focus();
});

/** A click on a button has taken the caret along: the field has the focus again, but takes no keys. */
function restoreCaret(): void {
  const field = document.activeElement;
  if (!(field instanceof HTMLElement) || !field.matches(':read-write')) return;
  field.blur();
  field.focus();
}

function element<Name extends keyof HTMLElementTagNameMap>(name: Name, text: string) {
  const created = document.createElement(name);
  created.textContent = text;
  return created;
}

function addStyle(): void {
  if (document.getElementById('alert-style')) return;
  const style = element('style', css);
  style.id = 'alert-style';
  document.head.append(style);
}

const css = `
dialog.alert {
  box-sizing: border-box; width: min(300px, calc(100vw - 48px)); padding: 20px 0 0; border: 0;
  border-radius: 16px; overflow: hidden; font: 16px/24px system-ui, sans-serif; text-align: center;
  background: var(--surface, #fff); color: var(--text, #1a1d21);
  box-shadow: 0 8px 32px rgb(0 0 0 / 0.24);
}
dialog.alert::backdrop { background: rgb(0 0 0 / 0.45); }
dialog.alert h2 { margin: 0 20px 4px; font-size: 17px; font-weight: 600; }
dialog.alert p {
  margin: 0 20px; color: var(--text-secondary, #5b626b); font-size: 15px; line-height: 21px;
  white-space: pre-wrap; overflow-wrap: anywhere; max-height: 50vh; overflow-y: auto;
}
dialog.alert div { display: flex; margin-top: 20px; border-top: 1px solid var(--border, #e6e8eb); }
dialog.alert div.column { flex-direction: column; }
dialog.alert button {
  flex: 1; min-height: 48px; padding: 0 12px; border: 0; background: none; font: inherit;
  font-weight: 500; color: var(--accent, #1a66ff); cursor: pointer;
}
dialog.alert button:focus-visible {
  outline: 2px solid var(--accent, #1a66ff); outline-offset: -4px; border-radius: 16px;
}
dialog.alert button:active { background: var(--selected, rgb(0 0 0 / 0.06)); }
dialog.alert .row button + button { border-left: 1px solid var(--border, #e6e8eb); }
dialog.alert .column button + button { border-top: 1px solid var(--border, #e6e8eb); }
dialog.alert button.cancel { font-weight: 400; color: var(--text-secondary, #5b626b); }
dialog.alert button.destructive { color: var(--danger, #d92d20); }
`;
