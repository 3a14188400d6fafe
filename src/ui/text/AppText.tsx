import { Children, type ComponentProps, type ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Said, wordsOf } from '../accessibility';
import { type AppTheme, useThemedStyles } from '../theme/theme';
import { LongText } from './LongText';
import { LONGEST_LINE, startOf } from './portions';

export type TextVariant = keyof AppTheme['typography'];
export type TextTone = Exclude<keyof AppTheme['colors']['text'], 'disabled'>;

interface AppTextProps extends ComponentProps<typeof Text> {
  variant?: TextVariant;
  tone?: TextTone;
}

export function AppText({
  variant = 'body',
  tone = 'primary',
  style,
  children,
  ...rest
}: AppTextProps) {
  const { variants, tones } = useThemedStyles(createStyles);
  const { flex, flexShrink } = StyleSheet.flatten(style) ?? {};
  const shown = withinBounds(children, rest.numberOfLines);
  const live = rest['aria-live'] ?? (rest.role && LIVE_ROLES.get(rest.role));
  return (
    <Text
      style={[variants[variant], tones[tone], flex || flexShrink ? SHRINKING : null, style]}
      {...rest}
      // A phone's text knows neither `aria-live` nor what a role implies.
      accessibilityLiveRegion={live === 'off' ? 'none' : live}
    >
      {live ? (
        <>
          {shown}
          <Said words={wordsOf(children)} />
        </>
      ) : (
        shown
      )}
    </Text>
  );
}

/** As browsers have it. */
const LIVE_ROLES = new Map<string, 'assertive' | 'polite'>([
  ['alert', 'assertive'],
  ['status', 'polite'],
]);

/** In a browser a text in a row would stay as wide as its longest word, such as a link. */
const SHRINKING = { minWidth: 0 };

/** Whoever wrote a text may have sent a whole book. */
function withinBounds(children: ReactNode, lines: number | undefined): ReactNode {
  if (Array.isArray(children)) {
    return children.some(isLong)
      ? Children.map(children, child => withinBounds(child, lines))
      : children;
  }
  if (!isLong(children)) return children;
  return lines ? startOf(children, lines) : <LongText text={children} />;
}

const isLong = (child: unknown): child is string =>
  typeof child === 'string' && child.length > LONGEST_LINE;

const createStyles = ({ typography, colors: { text } }: AppTheme) => ({
  variants: StyleSheet.create(typography),
  tones: StyleSheet.create({
    primary: { color: text.primary },
    secondary: { color: text.secondary },
    tertiary: { color: text.tertiary },
    danger: { color: text.danger },
    inverse: { color: text.inverse },
  }),
});
