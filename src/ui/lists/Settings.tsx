/** The rows of settings pages and the titled cards that group them. */
import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { type AppTheme, useThemedStyles } from '../theme/theme';
import { ListRow } from './ListRow';
import { SectionHeader } from './SectionHeader';

interface SettingsRowProps {
  label: string;
  /** Stands under the label. */
  value?: string;
  onPress?(): void;
  trailing?: ReactNode;
  danger?: boolean;
}

export function SettingsRow({ label, value, onPress, trailing, danger }: SettingsRowProps) {
  return (
    <ListRow
      title={label}
      subtitle={value}
      danger={danger}
      onPress={onPress}
      trailing={trailing}
      showChevron={!!onPress && !trailing}
    />
  );
}

interface SettingsSectionProps extends ViewProps {
  title?: string;
}

export function SettingsSection({ title, children, ...rest }: SettingsSectionProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View {...rest}>
      {!!title && (
        <View style={styles.title}>
          <SectionHeader title={title} />
        </View>
      )}
      <View style={styles.card}>{children}</View>
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    // In line with the texts of the rows.
    title: { paddingHorizontal: spacing.space4 },
    card: {
      overflow: 'hidden',
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
  });
