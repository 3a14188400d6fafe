/** The highlighter with the languages that people paste most. Loaded with the first block of code. */
import type { HLJSApi, Language } from 'highlight.js';
import highlighter from 'highlight.js/lib/core';
import bash from 'highlight.js/lib/languages/bash';
import c from 'highlight.js/lib/languages/c';
import cpp from 'highlight.js/lib/languages/cpp';
import csharp from 'highlight.js/lib/languages/csharp';
import css from 'highlight.js/lib/languages/css';
import diff from 'highlight.js/lib/languages/diff';
import go from 'highlight.js/lib/languages/go';
import ini from 'highlight.js/lib/languages/ini';
import java from 'highlight.js/lib/languages/java';
import javascript from 'highlight.js/lib/languages/javascript';
import json from 'highlight.js/lib/languages/json';
import kotlin from 'highlight.js/lib/languages/kotlin';
import php from 'highlight.js/lib/languages/php';
import python from 'highlight.js/lib/languages/python';
import rust from 'highlight.js/lib/languages/rust';
import sql from 'highlight.js/lib/languages/sql';
import swift from 'highlight.js/lib/languages/swift';
import typescript from 'highlight.js/lib/languages/typescript';
import xml from 'highlight.js/lib/languages/xml';
import yaml from 'highlight.js/lib/languages/yaml';
import { type CodeToken, parseHighlightHtml } from './tokens';

/** C#, less the search for functions: in a text that has none it takes time by the cube of the length. */
function withoutFunctions(api: HLJSApi): Language {
  const language = csharp(api);
  return {
    ...language,
    contains: language.contains.filter(mode => mode.className !== 'function'),
  };
}

const LANGUAGES = {
  bash,
  c,
  cpp,
  csharp: withoutFunctions,
  css,
  diff,
  go,
  ini,
  java,
  javascript,
  json,
  kotlin,
  php,
  python,
  rust,
  sql,
  swift,
  typescript,
  xml,
  yaml,
};
for (const [name, language] of Object.entries(LANGUAGES))
  highlighter.registerLanguage(name, language);

/** `info` is what follows the opening fence: its first word names the language. */
export function highlightCode(code: string, info = ''): CodeToken[] {
  const [language = ''] = info.trim().split(/\s+/);
  if (!highlighter.getLanguage(language)) return [{ text: code }];
  // It goes on past mistakes in the code, and gives the plain text after one of its own.
  return parseHighlightHtml(highlighter.highlight(code, { language, ignoreIllegals: true }).value);
}
