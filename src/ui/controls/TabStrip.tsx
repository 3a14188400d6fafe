import { type ComponentRef, useEffect, useRef } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { pressOnSpace } from '../keysAndMouse';
import { countText } from '../lists/Badge';
import { sidewaysStrip } from '../lists/sideways';
import { AppText } from '../text/AppText';
import { type AppTheme, useThemedStyles } from '../theme/theme';

interface TabStripProps<Key extends string> {
  active: Key;
  /** A count above 0 stands behind its label. */
  tabs: readonly { key: Key; label: string; count?: number }[];
  /** Also called for the tab that is active already. */
  onChange(key: NoInfer<Key>): void;
}

/** So much of the tab before the active one stays in view. */
const GLIMPSE = 40;

/** More tabs than the width holds: the row scrolls sideways, to the active one by itself. */
export function TabStrip<Key extends string>({ active, tabs, onChange }: TabStripProps<Key>) {
  const styles = useThemedStyles(createStyles);
  const row = useRef<ComponentRef<typeof ScrollView>>(null);
  const places = useRef(new Map<Key, number>());
  useEffect(() => {
    row.current?.scrollTo({ x: Math.max(0, (places.current.get(active) ?? 0) - GLIMPSE) });
  }, [active]);

  return (
    <View style={styles.strip}>
      <ScrollView
        ref={row}
        {...sidewaysStrip}
        accessibilityRole="tablist"
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.row}
      >
        {tabs.map(({ key, label, count = 0 }) => (
          <Pressable
            key={key}
            accessibilityRole="tab"
            accessibilityLabel={label}
            accessibilityValue={count > 0 ? { text: String(count) } : undefined}
            aria-selected={key === active}
            onLayout={({ nativeEvent: { layout } }) => {
              const isFirst = !places.current.has(key);
              places.current.set(key, layout.x);
              if (!isFirst || key !== active) return;
              row.current?.scrollTo({ x: Math.max(0, layout.x - GLIMPSE), animated: false });
            }}
            onPress={() => onChange(key)}
            {...pressOnSpace(() => onChange(key))}
            style={({ pressed }) => [styles.tab, pressed && styles.pressed]}
          >
            <AppText variant="callout" tone="secondary" style={key === active && styles.active}>
              {label}
            </AppText>
            {count > 0 && (
              <AppText variant="caption" tone="tertiary">
                {countText(count)}
              </AppText>
            )}
            {key === active && <View style={styles.underline} />}
          </Pressable>
        ))}
      </ScrollView>
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    strip: { borderBottomWidth: StyleSheet.hairlineWidth, borderColor: colors.border.default },
    row: { paddingHorizontal: spacing.space1 },
    tab: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space1,
      minHeight: 44,
      paddingHorizontal: spacing.space3,
      outlineOffset: -2,
    },
    pressed: { opacity: 0.6 },
    active: { fontWeight: '600', color: colors.action.accent },
    underline: {
      position: 'absolute',
      right: spacing.space3,
      bottom: 0,
      left: spacing.space3,
      height: 2,
      borderRadius: radii.full,
      backgroundColor: colors.action.accent,
    },
  });
