import { expect, type Page } from '@playwright/test';

/**
 * Does something after which a text, or a control of that name, shows only for a moment.
 * The page itself watches for it: on a busy machine a look from outside can come too late.
 */
export async function expectGlimpse(phone: Page, text: string, act: () => Promise<unknown>) {
  const sight = await phone.evaluateHandle(wanted => {
    const sight = { wasSeen: false };
    const watcher = new MutationObserver(() => {
      sight.wasSeen =
        document.body.textContent.includes(wanted) ||
        document.querySelector(`[aria-label*="${CSS.escape(wanted)}"]`) !== null;
      if (sight.wasSeen) watcher.disconnect();
    });
    watcher.observe(document.body, {
      subtree: true,
      childList: true,
      characterData: true,
      attributeFilter: ['aria-label'],
    });
    return sight;
  }, text);
  await act();
  await expect.poll(() => sight.evaluate(({ wasSeen }) => wasSeen), `"${text}" shows`).toBe(true);
}
