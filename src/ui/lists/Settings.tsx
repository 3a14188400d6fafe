/** The rows of settings pages and the titled cards that group them. */
import { Children, type ReactNode } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { type AppTheme, useAppTheme, useThemedStyles } from '../theme/theme';
import { Divider } from './Divider';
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

interface RowSectionProps extends SettingsSectionProps {
  /** The width of the icon or avatar with which the rows begin. */
  leadingWidth?: number;
}

/** A section of nothing but rows. It draws the lines between them, from where their text begins. */
export function RowSection({ leadingWidth, children, ...rest }: RowSectionProps) {
  const { spacing } = useAppTheme();
  const marginLeft = spacing.space4 + (leadingWidth ? leadingWidth + spacing.space3 : 0);
  return (
    <SettingsSection {...rest}>
      {Children.map(Children.toArray(children), (row, index) => (
        <>
          {index > 0 && <Divider style={{ marginLeft }} />}
          {row}
        </>
      ))}
    </SettingsSection>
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
