/** What a phone has a screen of the system for: a native <dialog>, black, with a bar of buttons. */
import { onBackPress } from '../screen/backButton.web';

/** Escape and the back button answer no. It stays until `remove` is called. */
export function createDialog({ label, style }: { label: string; style: string }) {
  const dialog = Object.assign(document.createElement('dialog'), {
    className: 'full-screen',
    ariaLabel: label,
  });
  const bar = document.createElement('footer');
  const { promise, resolve: answer } = Promise.withResolvers<boolean>();
  dialog.onclose = () => answer(false);
  const leaveBackButton = onBackPress(() => {
    answer(false);
    return true;
  });

  return {
    bar,
    answer,
    /** Resolves with the answer. */
    show(content: HTMLElement): Promise<boolean> {
      const sheet = Object.assign(document.createElement('style'), { textContent: css + style });
      dialog.append(sheet, content, bar);
      document.body.append(dialog);
      dialog.showModal();
      return promise;
    },
    remove(): void {
      leaveBackButton();
      dialog.close();
      dialog.remove();
    },
  };
}

export const button = (textContent: string, onclick: () => void) =>
  Object.assign(document.createElement('button'), { textContent, onclick });

const css = `
dialog.full-screen {
  display: flex; flex-direction: column; width: 100vw; height: 100dvh; max-width: none;
  max-height: none; padding: 0; border: 0; background: #000; color-scheme: dark;
}
dialog.full-screen footer {
  display: grid; grid-template-columns: 1fr auto 1fr; place-items: center; height: 136px;
}
dialog.full-screen button {
  min-height: 44px; padding: 0 16px; border: 0; background: none; color: #fff;
  font: 17px system-ui, sans-serif; cursor: pointer;
}
`;
