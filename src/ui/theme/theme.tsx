import { createContext, type ReactNode, useContext, useEffect } from 'react';
import { Easing, Platform, StyleSheet, type ViewStyle } from 'react-native';
import { showSystemColors } from '../../platform/screen/systemColors';
import { darkColors, lightColors, palette, type ThemeColors } from './colors';

export { darkColors, immersiveColors, lightColors, palette, recordingColors } from './colors';

export const fontFamilies = {
  code: Platform.select({ ios: 'Menlo', default: 'monospace' }),
};

export const typography = {
  display: textStyle(28, 34, '700'),
  title1: textStyle(24, 30, '700'),
  title2: textStyle(20, 26, '600'),
  headline: textStyle(17, 22, '600'),
  body: textStyle(16, 24, '400'),
  bodyMedium: textStyle(16, 24, '500'),
  callout: textStyle(15, 21, '400'),
  subhead: textStyle(14, 20, '400'),
  footnote: textStyle(13, 18, '400'),
  caption: textStyle(12, 16, '400'),
  tab: textStyle(11, 14, '500'),
};

export const spacing = {
  space0: 0,
  space1: 4,
  space2: 8,
  space3: 12,
  space4: 16,
  space5: 20,
  space6: 24,
  space8: 32,
  space10: 40,
  space12: 48,
} as const;

export const radii = { xs: 4, sm: 6, md: 8, lg: 12, xl: 16, xxl: 20, full: 999 } as const;

export const shadows = {
  none: shadow({ y: 0, opacity: 0, blur: 0, elevation: 0 }),
  low: shadow({ y: 2, opacity: 0.1, blur: 8, elevation: 2 }),
  medium: shadow({ y: 8, opacity: 0.14, blur: 24, elevation: 6 }),
  high: shadow({ y: 16, opacity: 0.18, blur: 40, elevation: 12 }),
};

export const motion = {
  instant: 100,
  fast: 160,
  normal: 220,
  slow: 300,
  enter: Easing.out(Easing.cubic),
  exit: Easing.in(Easing.cubic),
  state: Easing.inOut(Easing.quad),
};

const shared = { fontFamilies, typography, spacing, radii, shadows, motion };

export interface AppTheme extends Readonly<typeof shared> {
  readonly name: 'light' | 'dark';
  readonly colors: ThemeColors;
  /** Around what lies above something else. In the dark it is a line, since no shadow shows there. */
  readonly edge: ViewStyle;
}

export const lightTheme: AppTheme = { name: 'light', colors: lightColors, edge: {}, ...shared };
export const darkTheme: AppTheme = {
  name: 'dark',
  colors: darkColors,
  edge: { borderWidth: StyleSheet.hairlineWidth, borderColor: darkColors.border.strong },
  ...shared,
};

export const getTheme = (mode: string | null | undefined): AppTheme =>
  mode === 'dark' ? darkTheme : lightTheme;

/** The theme for the user's choice; "system" follows the device. */
export const resolveTheme = (
  themeMode: string,
  deviceScheme: string | null | undefined,
): AppTheme => getTheme(themeMode === 'system' ? deviceScheme : themeMode);

const ThemeContext = createContext(lightTheme);

interface ThemeProviderProps {
  theme: AppTheme;
  /** The theme was chosen by the device. */
  followsDevice?: boolean;
  children: ReactNode;
}

export function ThemeProvider({ theme, followsDevice = false, children }: ThemeProviderProps) {
  useEffect(() => {
    const { background, surface, text, border, action } = theme.colors;
    showSystemColors({
      scheme: theme.name,
      followsDevice,
      background: background.canvas,
      surface: surface.primary,
      selected: background.selected,
      text: text.primary,
      'text-secondary': text.secondary,
      border: border.default,
      accent: action.accent,
      danger: text.danger,
    });
  }, [theme, followsDevice]);
  return <ThemeContext value={theme}>{children}</ThemeContext>;
}

export const useAppTheme = (): AppTheme => useContext(ThemeContext);

const stylesOfTheme = new WeakMap<AppTheme, WeakMap<object, unknown>>();

/**
 * The style sheet that `createStyles` makes of the current theme. All users of one function share
 * it, so define the function outside the component.
 */
export function useThemedStyles<Styles>(createStyles: (theme: AppTheme) => Styles): Styles {
  const theme = useAppTheme();
  let sheets = stylesOfTheme.get(theme);
  if (!sheets) {
    sheets = new WeakMap();
    stylesOfTheme.set(theme, sheets);
  }
  if (!sheets.has(createStyles)) sheets.set(createStyles, createStyles(theme));
  // What is kept under a function is what this function made.
  return sheets.get(createStyles) as Styles;
}

function textStyle(
  fontSize: number,
  lineHeight: number,
  fontWeight: '400' | '500' | '600' | '700',
) {
  return { fontSize, lineHeight, fontWeight };
}

function shadow(preset: { y: number; opacity: number; blur: number; elevation: number }) {
  return {
    shadowColor: palette.ink[950],
    shadowOffset: { width: 0, height: preset.y },
    shadowOpacity: preset.opacity,
    shadowRadius: preset.blur,
    elevation: preset.elevation,
  };
}
