/** Coloured code as runs of text: read from the highlighter's markup, coloured by their class. */
import type { TextStyle } from 'react-native';

export interface CodeToken {
  text: string;
  /** Of the innermost span around it. */
  className?: string;
}

const TAG = /<span(?:\s+class="([^"]*)")?\s*>|<\/span\s*>/g;

export function parseHighlightHtml(markup: string): CodeToken[] {
  const tokens: CodeToken[] = [];
  const open: (string | undefined)[] = [];
  let end = 0;
  const addRun = (until: number) => {
    const text = decodeEntities(markup.slice(end, until));
    if (text !== '') tokens.push({ text, className: open.at(-1) });
  };
  for (const { 0: tag, 1: className, index } of markup.matchAll(TAG)) {
    addRun(index);
    if (tag.startsWith('</')) open.pop();
    else open.push(className);
    end = index + tag.length;
  }
  addRun(markup.length);
  return tokens;
}

const ENTITIES: Readonly<Record<string, string>> = {
  '&amp;': '&',
  '&lt;': '<',
  '&gt;': '>',
  '&quot;': '"',
  '&#x27;': "'",
  '&#39;': "'",
  '&nbsp;': ' ',
};

const decodeEntities = (text: string) =>
  text.replace(/&#?\w+;/g, entity => ENTITIES[entity] ?? entity);

const KINDS = [
  { scopes: 'comment quote', light: '#a0a1a7', dark: '#5c6370', isItalic: true },
  { scopes: 'doctag keyword formula', light: '#a626a4', dark: '#c678dd' },
  { scopes: 'section name selector-tag deletion subst', light: '#e45649', dark: '#e06c75' },
  { scopes: 'literal', light: '#0184bb', dark: '#56b6c2' },
  { scopes: 'string regexp addition attribute', light: '#50a14f', dark: '#98c379' },
  {
    scopes:
      'attr variable template-variable type selector-class selector-attr selector-pseudo number',
    light: '#986801',
    dark: '#d19a66',
  },
  { scopes: 'symbol bullet link meta selector-id title', light: '#4078f2', dark: '#61afef' },
  { scopes: 'built_in class class_', light: '#c18401', dark: '#e6c07b' },
];

const KIND_OF_SCOPE = new Map(
  KINDS.flatMap(kind => kind.scopes.split(' ').map(scope => [scope, kind] as const)),
);

/** The last name of the class that has a colour decides. */
export function codeTokenStyle(
  className: string | undefined,
  theme: 'light' | 'dark',
): TextStyle | undefined {
  const kind = className
    ?.split(/\s+/)
    .flatMap(name => KIND_OF_SCOPE.get(name.replace(/^hljs-/, '')) ?? [])
    .at(-1);
  return kind && { color: kind[theme], ...(kind.isItalic && { fontStyle: 'italic' }) };
}
