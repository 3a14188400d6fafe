/** The hands and eyes of a person who reads the circle. Runs in the app's page. */
import { timeOf } from './measure';
import { until } from './screen';

const posts = () => [...document.querySelectorAll('article')];

/** Scrolls down until the post with this text is drawn. Milliseconds. */
export const scrollTo = (text: string) =>
  timeOf(() =>
    until(() => {
      let list: HTMLElement | null | undefined = posts()[0];
      while (list && getComputedStyle(list).overflowY !== 'auto') list = list.parentElement;
      if (list) list.scrollTop = list.scrollHeight;
      return posts().some(({ textContent }) => textContent.includes(text));
    }),
  );

export async function postsDrawnByLike(): Promise<number> {
  const before = new Map(posts().map(post => [post, propertiesOf(post)]));
  const like = posts().at(-1)?.querySelector<HTMLElement>('[aria-label="点赞"]');
  like?.click();
  await until(() => like?.ariaPressed === 'true');
  return [...before].filter(([post, properties]) => propertiesOf(post) !== properties).length;
}

/** React keeps an element's properties on it, and new ones each time it draws the element. */
const propertiesOf = (element: Element): unknown =>
  Object.entries(element).find(([name]) => name.startsWith('__reactProps'))?.[1];
