import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, useThemedStyles } from '../../ui';
import { chosen } from '../../ui/accessibility';
import type { DisplayMode } from './arrangement';

export const MODE_NAMES: Record<DisplayMode, string> = { list: '列表', grid: '宫格' };

export function ModePage(props: { mode: DisplayMode; onChoose(mode: DisplayMode): void }) {
  const styles = useThemedStyles(createStyles);
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <View style={styles.panel}>
        <AppText variant="headline">选择显示模式</AppText>
        <View style={styles.choices}>
          {(['list', 'grid'] as const).map(mode => {
            const isCurrent = mode === props.mode;
            return (
              <Pressable
                key={mode}
                accessibilityRole="button"
                accessibilityLabel={`${MODE_NAMES[mode]}${isCurrent ? '，已选择' : ''}`}
                {...chosen(isCurrent)}
                onPress={() => props.onChoose(mode)}
                style={styles.choice}
              >
                <Miniature mode={mode} isCurrent={isCurrent} />
                <View style={[styles.pill, isCurrent && styles.currentPill]}>
                  <AppText variant="subhead" tone={isCurrent ? 'inverse' : 'secondary'}>
                    {MODE_NAMES[mode]}
                  </AppText>
                </View>
              </Pressable>
            );
          })}
        </View>
      </View>
    </ScrollView>
  );
}

const PLACES = { list: [...Array(5).keys()], grid: [...Array(9).keys()] };

function Miniature({ mode, isCurrent }: { mode: DisplayMode; isCurrent: boolean }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={[styles.phone, isCurrent && styles.currentPhone]}>
      <AppText variant="caption" tone="secondary" style={styles.bar}>
        工作台
      </AppText>
      <View style={styles.places}>
        {PLACES[mode].map(place => (
          <View key={place} style={mode === 'list' ? styles.row : styles.cell}>
            <View style={styles.square} />
            <View style={[styles.line, { width: mode === 'list' ? '65%' : 20 }]} />
          </View>
        ))}
      </View>
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    page: { padding: spacing.space4 },
    panel: {
      gap: spacing.space4,
      padding: spacing.space4,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
    choices: { flexDirection: 'row', gap: spacing.space4 },
    choice: { flex: 1, alignItems: 'center', gap: spacing.space3 },
    phone: {
      alignSelf: 'stretch',
      height: 265,
      overflow: 'hidden',
      borderWidth: 2,
      borderRadius: radii.lg,
      borderColor: colors.border.default,
    },
    currentPhone: { borderColor: colors.action.accent },
    bar: {
      paddingVertical: spacing.space2,
      textAlign: 'center',
      backgroundColor: colors.background.selected,
    },
    places: { flexDirection: 'row', flexWrap: 'wrap', padding: spacing.space2 },
    row: {
      width: '100%',
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space2,
      paddingVertical: spacing.space2,
    },
    cell: { width: '33.3%', alignItems: 'center', gap: 6, paddingVertical: spacing.space3 },
    square: { width: 26, height: 26, borderRadius: 6, backgroundColor: colors.icon.disabled },
    line: { height: 6, borderRadius: radii.full, backgroundColor: colors.background.selected },
    pill: {
      paddingHorizontal: spacing.space6,
      paddingVertical: 6,
      borderRadius: radii.full,
      backgroundColor: colors.background.selected,
    },
    currentPill: { backgroundColor: colors.action.accent },
  });
