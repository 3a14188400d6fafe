/** The hands and eyes of a person who chats. Runs in the app's page; times are milliseconds. */
import { median, timeOf } from './measure';

/** Until its newest message shows, or the input when there is none. */
export function openChat(name: string, newest?: string): Promise<number> {
  return timeOf(async () => {
    find('[role="button"]', ({ ariaLabel }) => ariaLabel === `${name}会话`)?.click();
    await until(findInput);
    if (newest) await untilShown(newest);
  });
}

export async function leaveChat(): Promise<void> {
  find('[role="button"]', ({ ariaLabel }) => ariaLabel === '返回')?.click();
  await until(() => !findInput());
}

/** Presses the button with this label, and waits until a text shows. */
export const press = (label: string, awaited: string): Promise<number> =>
  timeOf(async () => {
    find('[role="button"]', ({ ariaLabel }) => ariaLabel === label)?.click();
    await untilShown(awaited);
  });

/** Until the panel under the input has its content; then it is closed again. */
export async function openPanel(label: string, awaited: string): Promise<number> {
  const buttonOf = (name: string) => document.querySelector<HTMLElement>(`[aria-label="${name}"]`);
  const time = await timeOf(async () => {
    buttonOf(label)?.click();
    await until(() => buttonOf(awaited));
    // The frame after the one that draws it.
    await nextFrame();
    await nextFrame();
  });
  buttonOf(label)?.click();
  await until(() => !buttonOf(awaited));
  return time;
}

/** Until a button with this label is drawn. */
export const openTab = (name: string, awaited: string): Promise<number> =>
  timeOf(async () => {
    find('[role="tab"]', ({ textContent }) => textContent.includes(name))?.click();
    await until(() => find('[role="button"]', ({ ariaLabel }) => ariaLabel === awaited));
  });

/** Until the calendar has marked days of the following month. */
export function nextMonth(): Promise<number> {
  const firstMark = () => document.querySelector('[data-testid^="dot-"]');
  const before = firstMark();
  return timeOf(async () => {
    find('[role="button"]', ({ ariaLabel }) => ariaLabel === '下个月')?.click();
    await until(() => firstMark() && firstMark() !== before);
  });
}

export const untilShown = (text: string): Promise<number> =>
  timeOf(() => until(() => find('div', element => element.textContent === text)));

/** Scrolls up until so many pages of messages have come, and returns how long each took. */
export async function readBack(pages: number): Promise<number[]> {
  const list = find('div', element => getComputedStyle(element).overflowY === 'auto');
  if (!list) throw new Error('no messages');
  const times: number[] = [];
  while (times.length < pages) {
    const height = list.scrollHeight;
    const hasGrown = () => {
      list.scrollTop = 0;
      // It also grows a little when messages turn out higher than expected.
      return list.scrollHeight > height + list.clientHeight / 2;
    };
    times.push(await timeOf(() => until(hasGrown)));
  }
  return times;
}

/** Timed at once: the browser's clock is too coarse for a single one. */
const LETTERS = 20;

/** Until everything that a letter changes is drawn and laid out. */
export async function writeLetter(begunWith = ''): Promise<number> {
  const input = findInput();
  if (!(input instanceof HTMLTextAreaElement)) throw new Error('no input');
  // React overwrites the property on the element itself, to notice who else writes.
  const text = Object.getOwnPropertyDescriptor(HTMLTextAreaElement.prototype, 'value');
  const times: number[] = [];
  while (times.length < 15) {
    text?.set?.call(input, begunWith);
    await nextFrame();
    const time = await timeOf(async () => {
      for (let letter = 0; letter < LETTERS; letter += 1) {
        text?.set?.call(input, `${input.value}字`);
        input.dispatchEvent(new InputEvent('input', { bubbles: true }));
        await Promise.resolve();
        input.getBoundingClientRect();
      }
    });
    times.push(time / LETTERS);
  }
  return median(times);
}

const findInput = () => find('textarea', () => true);

const find = (selector: string, fits: (element: HTMLElement) => boolean) =>
  [...document.querySelectorAll<HTMLElement>(selector)].findLast(
    element => fits(element) && isShown(element),
  );

/** Not under another screen, as the conversation list with the same words in it. */
function isShown(element: HTMLElement): boolean {
  const { left, top, width, height } = element.getBoundingClientRect();
  const inFront = document.elementFromPoint(left + width / 2, top + height / 2);
  return element.contains(inFront) && element.checkVisibility({ opacityProperty: true });
}

export async function until(isTrue: () => unknown): Promise<void> {
  for (const end = performance.now() + 20_000; !isTrue(); await nextFrame()) {
    if (performance.now() > end) throw new Error(`never: ${isTrue}`);
  }
}

const nextFrame = () => new Promise(requestAnimationFrame);
