/** The document editor of the exported app, with a very long document and a short one. */
import type { Frame, Page } from '@playwright/test';
import { signIn } from '../e2e/support/fixtures';
import { documentsOf } from '../server/cloud/documents';
import { marksOf } from '../server/cloud/marks';
import { treeOf } from '../server/cloud/tree';
import { openOffice, type TestOffice } from '../server/testing/office';
import { inTurn, type Measure, median, timeOf } from './measure';
import { exportedApp, withBrowser } from './page';

const LONG = 2_000;
const SHORT = 20;
/**
 * The same sentence fills the documents and the bare page, so that the browser has equal text to
 * lay out in both.
 */
const SENTENCE = '让新用户在三步之内找到常用功能，同时缩短首页的打开时间，并且支持深色模式。';
/**
 * Serves as the title in `writeDocument` and as the name of the button that opens the document, so
 * both have to use it.
 */
const nameOf = (size: number) => `${size} 段`;

export async function run(): Promise<Measure[]> {
  const office = await openOffice({ webRoot: exportedApp() });
  for (const size of [LONG, SHORT]) writeDocument(office, size);
  const { opening, key } = await withBrowser(async page => {
    // Without `exact`, Playwright also accepts a button whose name merely contains this one.
    const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
    await page.goto(office.service.httpUrl);
    await press('同意并继续');
    await signIn(page, '张伟');
    await page.getByRole('tab', { name: '应用' }).click();
    await press('云文档');

    // Opening the document and going back are not part of the time. Going back lets each round
    // start from the list.
    async function timeToEdit(size: number): Promise<number> {
      await press(nameOf(size));
      const time = await beginEditing(page);
      await press('返回');
      return time;
    }
    const opening = await inTurn(7, {
      value: () => timeToEdit(LONG),
      limit: () => timeToEdit(SHORT),
    });

    // Left open this time, for the keys that follow.
    await press(nameOf(LONG));
    await beginEditing(page);
    const editor = editorOf(page);
    // A second tab of the same browser with as many paragraphs but no editor. What a key costs
    // here is the browser's own share.
    const bare = await page.context().newPage();
    const paragraphs = `<p>${SENTENCE}</p>`.repeat(LONG);
    await bare.setContent(
      `<div contenteditable style="font: 16px/1.65 sans-serif">${paragraphs}</div>`,
    );
    // The first keys are slower, in any editor.
    for (const frame of [editor, editor, bare.mainFrame()]) await timeOfKey(frame);
    const key = await inTurn(15, {
      value: () => timeOfKey(editor),
      limit: () => timeOfKey(bare.mainFrame()),
    });
    return { opening, key };
  });
  await office.service.stop();
  return [
    {
      what: 'a key in 2,000 paragraphs, against a bare editable page',
      ...key,
      unit: 'ms',
      atMost: 2,
    },
    { what: 'opening 2,000 paragraphs to edit, against 20', ...opening, unit: 'ms', atMost: 3 },
  ];
}

/** From the press until the text is laid out. */
async function beginEditing(page: Page): Promise<number> {
  // The whole document must have arrived before the clock starts, otherwise its loading would
  // count as well.
  await page.frameLocator('iframe').locator('p').last().waitFor();
  // Looked up in advance to keep the search for the tab out of the time.
  const tab = await page.getByRole('tab', { name: '编辑' }).elementHandle();
  return timeOf(async () => {
    // Listening and clicking happen in one step inside the page, the listener first, so the
    // message cannot slip by between them. The data is made a string because other messages may
    // carry anything.
    await tab?.evaluate(
      (element: HTMLElement) =>
        new Promise<void>(resolve => {
          addEventListener(
            'message',
            ({ data }) => `${data}`.includes('content-shown') && resolve(),
          );
          element.click();
        }),
    );
    // Reading a height makes the browser finish the pending layout, which brings it into the
    // measured time.
    await editorOf(page).evaluate('document.body.offsetHeight');
  });
}

/**
 * Takes the frame that comes last in the page for the editor's. Another frame added behind it
 * would be typed into instead.
 */
const editorOf = (page: Page) => page.frames().at(-1) ?? page.mainFrame();

/** Timed at once: the browser's clock is too coarse for a single one. */
const KEYS = 10;

/** Paragraphs in sight. */
const IN_SIGHT = 10;
/**
 * Counts on through all calls, for both pages together. Turns 0 to 9 click the first ten
 * paragraphs, and turn 10 the first again.
 */
let turn = 0;

/** With what the editor does about it, and the layout. */
async function timeOfKey(frame: Frame): Promise<number> {
  // A tab in the background gets no animation frames, and the loop below waits for one.
  await frame.page().bringToFront();
  // Each time another one: they should stay as long as people write them.
  await frame
    .locator('p')
    .nth(turn++ % IN_SIGHT)
    .click();
  await layOutAnew(frame);
  // The function runs in the page and cannot see this module's constants, so the number of keys is
  // passed in.
  const times = await frame.evaluate(async keys => {
    const times: number[] = [];
    while (times.length < 5) {
      await new Promise(requestAnimationFrame);
      const start = performance.now();
      for (let key = 0; key < keys; key += 1) {
        document.execCommand('insertText', false, '字');
        // Lets waiting microtasks run, among them the callbacks of mutation observers, so that an
        // editor's reaction to the key is counted.
        await Promise.resolve();
        document.body.getBoundingClientRect();
      }
      // Ten keys in 30 ms give 3 ms per key. Five such figures are gathered, each from the start
      // of a new frame.
      times.push((performance.now() - start) / keys);
    }
    return times;
  }, KEYS);
  return median(times);
}

/** Once the browser has collected garbage, each layout takes three times as long until this. */
const layOutAnew = (frame: Frame) =>
  frame.evaluate(() => {
    // The size is read after each change. Without the first reading the two changes would cancel
    // out and nothing would be laid out again.
    for (const width of ['50%', '']) {
      document.body.style.width = width;
      document.body.getBoundingClientRect();
    }
  });

function writeDocument({ service: { context }, ids: [userId] }: TestOffice, size: number): void {
  const tree = treeOf(context);
  const author = { userId, tenantId: '1001' };
  const title = nameOf(size);
  const place = { spaceId: tree.personalSpace(author).id, parentId: null };
  const node = tree.createNode(author, { ...place, nodeType: 'DOCUMENT', name: title });
  // The same paragraph object stands in every place, which is enough because it is only turned
  // into JSON.
  const content = Array(size).fill({
    type: 'paragraph',
    content: [{ type: 'text', text: SENTENCE }],
  });
  const contentJson = JSON.stringify({ type: 'doc', content });
  documentsOf(context).write(node, userId, { title, contentJson });
  marksOf(context).recent.add(userId, node.id);
}
