import type { ComponentProps } from 'react';
import { StyleSheet, Text } from 'react-native';
import { type AppTheme, useThemedStyles } from '../theme/theme';

export type TextVariant = keyof AppTheme['typography'];
export type TextTone = Exclude<keyof AppTheme['colors']['text'], 'disabled'>;

interface AppTextProps extends ComponentProps<typeof Text> {
  variant?: TextVariant;
  tone?: TextTone;
}

export function AppText({ variant = 'body', tone = 'primary', style, ...rest }: AppTextProps) {
  const { variants, tones } = useThemedStyles(createStyles);
  return <Text style={[variants[variant], tones[tone], style]} {...rest} />;
}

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
