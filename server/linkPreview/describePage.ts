import { DomUtils, Parser, parseDocument } from 'htmlparser2';
import { isHttpUrl } from '../../src/core/webAddress';

const LONGEST_TEXT = 200;
const DEEPEST = 200;

/** From what the page offers for sharing, else from its title and its first paragraph. */
export function describePage(html: string, url: URL) {
  const page = parseDocument(untilTooDeep(html));
  const all = (tag: string) => DomUtils.getElementsByTagName(tag, page);
  const meta = (name: string) =>
    all('meta').find(({ attribs }) => (attribs.property ?? attribs.name) === name)?.attribs.content;
  const firstText = (tag: string) => DomUtils.textContent(all(tag).slice(0, 1));
  const icon = all('link').find(({ attribs }) => /\bicon\b/.test(attribs.rel ?? ''));
  const addressOf = (given: string | undefined) => {
    const address = given && URL.parse(given, url.href)?.href;
    return address && isHttpUrl(address) ? address : undefined;
  };
  return {
    title: brief(meta('og:title') || firstText('title')),
    description: brief(meta('og:description') || meta('description') || firstText('p')),
    image: addressOf(meta('og:image')),
    logo: addressOf(icon?.attribs.href),
  };
}

/** Each tag costs the parser as much as it is deep: a page of nested tags would stop the service. */
function untilTooDeep(html: string): string {
  let depth = 0;
  const parser = new Parser({
    onopentagname() {
      if (++depth > DEEPEST) parser.pause();
    },
    onclosetag: () => depth--,
  });
  parser.write(html);
  return depth > DEEPEST ? html.slice(0, parser.startIndex) : html;
}

const brief = (text: string) => text.replace(/\s+/g, ' ').trim().slice(0, LONGEST_TEXT);
