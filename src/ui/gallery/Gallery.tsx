/** Every component of the kit in every state: the fixture of screenshots, and what the kit has. */

import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { OverlayHost, Screen, ScreenHeader, SegmentedControl, TabStrip } from '..';
import {
  type AppTheme,
  darkTheme,
  lightTheme,
  ThemeProvider,
  useThemedStyles,
} from '../theme/theme';
import { Contacts } from './Contacts';
import { Controls } from './Controls';
import { Feedback } from './Feedback';
import { Forms } from './Forms';
import { Looks } from './Looks';
import { Pickers } from './Pickers';
import { Rows } from './Rows';

const pages = {
  looks: { label: '外观', Page: Looks },
  controls: { label: '控件', Page: Controls },
  forms: { label: '表单', Page: Forms },
  pickers: { label: '选择', Page: Pickers },
  rows: { label: '列表', Page: Rows },
  contacts: { label: '联系人', Page: Contacts },
  feedback: { label: '反馈', Page: Feedback },
};

const themes = {
  light: { label: '浅色', theme: lightTheme },
  dark: { label: '深色', theme: darkTheme },
  largeLight: { label: '浅色大字', theme: withLargeText(lightTheme) },
  largeDark: { label: '深色大字', theme: withLargeText(darkTheme) },
};

export function Gallery() {
  const [themeName, setThemeName] = useState<keyof typeof themes>('light');
  return (
    <SafeAreaProvider>
      <ThemeProvider theme={themes[themeName].theme}>
        <Pages>
          <SegmentedControl value={themeName} options={options(themes)} onChange={setThemeName} />
        </Pages>
        <OverlayHost />
      </ThemeProvider>
    </SafeAreaProvider>
  );
}

function Pages({ children }: { children: React.ReactNode }) {
  const styles = useThemedStyles(createStyles);
  const [pageName, setPageName] = useState<keyof typeof pages>('looks');
  const { Page } = pages[pageName];
  return (
    <Screen safeArea={false}>
      <ScreenHeader title="组件库" />
      <View style={styles.themes}>{children}</View>
      <TabStrip
        active={pageName}
        tabs={options(pages).map(({ value, label }) => ({ key: value, label }))}
        onChange={setPageName}
      />
      <ScrollView key={pageName} contentContainerStyle={styles.page}>
        <Page />
      </ScrollView>
    </Screen>
  );
}

function options<Name extends string>(choices: Record<Name, { label: string }>) {
  return (Object.keys(choices) as Name[]).map(value => ({ value, label: choices[value].label }));
}

/** As on a phone whose owner has chosen large text. */
function withLargeText(theme: AppTheme): AppTheme {
  const typography = { ...theme.typography };
  for (const variant of Object.keys(typography) as (keyof typeof typography)[]) {
    const { fontSize, lineHeight, fontWeight } = typography[variant];
    typography[variant] = {
      fontSize: fontSize * 1.5,
      lineHeight: lineHeight * 1.5,
      fontWeight,
    };
  }
  return { ...theme, typography };
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    themes: { paddingHorizontal: spacing.space4 },
    page: { paddingTop: spacing.space2 },
  });
