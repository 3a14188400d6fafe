/** Reads Markdown into a tree that is small enough to draw, whatever somebody has sent. */
import MarkdownIt, { type Token } from 'markdown-it';

export interface MarkdownNode {
  token: Token;
  children: MarkdownNode[];
}

/** Nearly every token becomes a view, and ten thousand of them stop the app for seconds. */
const MOST_TOKENS = 3000;
/** Quotes and lists in one another, a list counting twice. Further in there is no room for words. */
const DEEPEST = 16;
/** The parser itself takes its time, too. */
const MOST_CHARACTERS = 20_000;
/** It leaves out what lies deeper than this, and at each bracket looks so many brackets ahead. */
const DEEPEST_PARSED = 20;

/** `rest` is what lies beyond those bounds, from the start of a line: it is shown as it was typed. */
export function readMarkdown(source: string): { nodes: MarkdownNode[]; rest: string } {
  const text = source.replace(/\r\n?/g, '\n');
  const isLong = text.length > MOST_CHARACTERS;
  let head = isLong ? text.slice(0, text.lastIndexOf('\n', MOST_CHARACTERS) + 1) : text;
  let tokens = parser.parse(head, {});
  const lines = linesWithinBound(tokens);
  if (lines !== undefined) {
    head = head.split('\n', lines).join('\n');
    tokens = parser.parse(head, {});
  }
  return { nodes: toTree(tokens), rest: text.slice(head.length).trim() };
}

const parser = new MarkdownIt({ maxNesting: DEEPEST_PARSED });

/**
 * Stars beside a sign mark an emphasis only where a blank or another sign stands on their other side.
 * Between Chinese words are no blanks: "**注意：**请看" would keep its stars.
 */
parser.inline.State = class extends parser.inline.State {
  override scanDelims(start: number, canSplitWord: boolean) {
    const run = super.scanDelims(start, canSplitWord);
    // Within a word one multiplies, as in "600*400*300", and more than two hide a part: "138****1234".
    if (!canSplitWord || run.length !== 2) return super.scanDelims(start, false);
    const around = this.src.charAt(start - 1) + this.src.charAt(start + run.length);
    return {
      ...run,
      can_open: run.can_open || OPENING.test(around),
      can_close: run.can_close || CLOSING.test(around),
    };
  }
};

/** The stars stand between the two. Behind a masked name, as in "张**（女），", they stay what they are. */
const OPENING = /^[\u3040-\u9fff](?![（(])["\p{Ps}\p{Pi}\p{S}]/u;
const CLOSING = /^(?![\p{Ps}\p{Pi}])[\p{P}\p{S}][\p{L}\p{N}]/u;

/** The one tag that is read: a table's cell has no other way to begin a line, and models write it there. */
const LINE_BREAK = /<br\s*\/?>/iy;

parser.inline.ruler.before('html_inline', 'line_break', (state, isSilent) => {
  LINE_BREAK.lastIndex = state.pos;
  const [tag] = LINE_BREAK.exec(state.src) ?? [];
  if (!tag) return false;
  if (!isSilent) state.push('hardbreak', 'br', 0);
  state.pos += tag.length;
  return true;
});

/** Undefined when all of them are. */
function linesWithinBound(tokens: readonly Token[]): number | undefined {
  let count = 0;
  let line = 0;
  for (const token of tokens) {
    line = token.map?.[0] ?? line;
    count += sizeOf(token);
    if (count > MOST_TOKENS || token.level > DEEPEST) return line;
  }
  return undefined;
}

const sizeOf = ({ children }: Token): number =>
  (children ?? []).reduce((size, child) => size + sizeOf(child), 1);

/** The parser gives a flat list in which blocks open and close. */
function toTree(tokens: readonly Token[]): MarkdownNode[] {
  const root: MarkdownNode[] = [];
  const open = [root];
  for (const token of tokens) {
    if (token.nesting < 0) {
      open.pop();
      continue;
    }
    const node = { token, children: toTree(token.children ?? []) };
    open.at(-1)?.push(node);
    if (token.nesting > 0) open.push(node.children);
  }
  return root;
}
