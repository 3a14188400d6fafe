import { Fragment, type ReactNode, useMemo, useState } from 'react';
import { Text } from 'react-native';
import { linkByKeyboard } from '../keysAndMouse';
import { useAppTheme } from '../theme/theme';
import { PORTION, portionsOf } from './portions';

interface Props {
  text: string;
  draw?(portion: string): ReactNode;
}

/** The start of a text of any length, and more of it on demand. Stands inside a `Text`. */
export function LongText({ text, draw = portion => portion }: Props) {
  return text.length > PORTION ? <Portions text={text} draw={draw} /> : draw(text);
}

function Portions({ text, draw }: Required<Props>) {
  const { colors } = useAppTheme();
  const portions = useMemo(() => portionsOf(text), [text]);
  // A list uses its rows again, for other texts.
  const [read, setRead] = useState({ text, count: 1 });
  const count = read.text === text ? read.count : 1;
  const readOn = () => setRead({ text, count: count + 1 });
  return (
    <>
      {portions.slice(0, count).map((portion, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the portions of one text never move
        <Fragment key={place}>
          {draw(portion)}
          {/* What is within one line is laid out as a whole. */}
          {!portion.endsWith('\n') && '\n'}
        </Fragment>
      ))}
      {count < portions.length && (
        <Text
          accessibilityRole="button"
          onPress={readOn}
          {...linkByKeyboard(readOn)}
          style={{ color: colors.action.accent }}
        >
          展开更多
        </Text>
      )}
    </>
  );
}
