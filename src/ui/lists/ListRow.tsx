import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { chosen, useDescription, wordsOf } from '../accessibility';
import { Icon } from '../icons/Icon';
import { AppText } from '../text/AppText';
import { useTextScale } from '../text/useTextScale';
import { type AppTheme, useAppTheme, useThemedStyles } from '../theme/theme';

interface ListRowProps {
  title: string;
  subtitle?: string;
  leading?: ReactNode;
  trailing?: ReactNode;
  /** Makes the row a button. */
  onPress?(): void;
  disabled?: boolean;
  selected?: boolean;
  /** By default where there is something to press. */
  showChevron?: boolean;
  accessibilityLabel?: string;
  danger?: boolean;
}

export function ListRow({
  title,
  subtitle,
  leading,
  trailing,
  onPress,
  disabled = false,
  selected,
  showChevron = onPress !== undefined,
  accessibilityLabel,
  danger = false,
}: ListRowProps) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const value = wordsOf(trailing);
  const described = useDescription(subtitle, accessibilityLabel?.includes(value) ? '' : value);
  const scale = useTextScale();

  const content = (
    <>
      {leading}
      <View style={styles.line}>
        <View style={[styles.texts, { flexBasis: SHORT_TITLE * scale }]}>
          <AppText
            variant="bodyMedium"
            tone={danger ? 'danger' : 'primary'}
            // As much is to be read as in the usual size.
            numberOfLines={Math.ceil(scale)}
          >
            {title}
          </AppText>
          {!!subtitle && (
            <AppText
              variant="subhead"
              tone="tertiary"
              numberOfLines={Math.ceil(2 * scale)}
              {...described.text}
            >
              {subtitle}
            </AppText>
          )}
        </View>
        {!!trailing && (
          <View style={styles.trailing} {...described.more}>
            {trailing}
          </View>
        )}
      </View>
      {showChevron && <Icon name="chevron-right" size={20} color={colors.icon.secondary} />}
    </>
  );

  const style = [styles.row, selected && styles.selected, disabled && styles.disabled];
  if (!onPress) {
    return (
      <View
        accessible
        accessibilityLabel={accessibilityLabel}
        accessibilityState={{ disabled, selected: selected === true }}
        style={style}
      >
        {content}
      </View>
    );
  }
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel ?? title}
      {...chosen(selected)}
      {...described.of}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [style, pressed && styles.selected]}
    >
      {content}
    </Pressable>
  );
}

/** Four characters. What leaves the title less room stands below it. */
const SHORT_TITLE = 64;

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      minHeight: 56,
      paddingHorizontal: spacing.space4,
      paddingVertical: spacing.space2,
      // Rows fill their list from edge to edge: outside of them the focus would not be seen.
      outlineOffset: -2,
    },
    selected: { backgroundColor: colors.background.selected },
    disabled: { opacity: 0.55 },
    line: {
      flex: 1,
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      columnGap: spacing.space3,
    },
    texts: { flexGrow: 1, flexShrink: 1 },
    trailing: { display: 'contents' },
  });
