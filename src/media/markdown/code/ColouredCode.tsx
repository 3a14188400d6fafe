import { useEffect, useState } from 'react';
import { Text } from 'react-native';
import { logWarn } from '../../../core/log';
import { LongText, useAppTheme } from '../../../ui';
import { type CodeToken, codeTokenStyle } from './tokens';

/**
 * Characters. Longer code stays plain, and so does what has no punctuation, a log or one endless word:
 * the highlighter takes four times as long for twice as much of it, and would hold up the list.
 */
const LONGEST = 2_000;
const NO_CODE = /[\w\s.$-]{400}/;

/** Stands inside a `Text`. The code shows at once and gets its colours when they are known. */
export function ColouredCode({ code, info }: { code: string; info: string }) {
  const { name: theme } = useAppTheme();
  const [coloured, setColoured] = useState<{ code: string; tokens: CodeToken[] }>();
  useEffect(() => {
    if (info.trim() === '' || code.length > LONGEST || NO_CODE.test(code)) return;
    import('./highlightCode')
      .then(({ highlightCode }) => setColoured({ code, tokens: highlightCode(code, info) }))
      .catch(error => logWarn('[ColouredCode] failed', error));
  }, [code, info]);

  if (coloured?.code !== code) return <LongText text={code} />;
  return coloured.tokens.map(({ text, className }, place) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the runs of one text never move
    <Text key={place} style={codeTokenStyle(className, theme)}>
      {text}
    </Text>
  ));
}
