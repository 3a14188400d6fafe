import { ActivityIndicator, Pressable, StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, useAppTheme, useThemedStyles } from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { formatClockDisplayTime } from '../clockTimes';
import type { ClockRecord } from '../records';
import { getClockStatusLabel } from './today';

interface ClockButtonProps {
  label: string;
  color: string;
  /** The clock of this kind that counts today. */
  record: ClockRecord | undefined;
  /** For the rest of the day. */
  isClosed?: boolean;
  isBusy: boolean;
  disabled: boolean;
  onPress(): void;
}

export function ClockButton(props: ClockButtonProps) {
  const { label, color, record, isClosed, isBusy, disabled, onPress } = props;
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const ink = isClosed ? colors.text.tertiary : colors.text.inverse;
  return (
    <View style={styles.half}>
      <AppText variant="bodyMedium">{label}</AppText>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={label}
        aria-busy={isBusy}
        disabled={disabled || isClosed}
        onPress={onPress}
        style={({ pressed }) => [
          styles.disc,
          { backgroundColor: isClosed ? colors.background.selected : color },
          pressed && styles.pressed,
        ]}
      >
        {isBusy ? (
          <ActivityIndicator size="large" color={ink} />
        ) : (
          <Icon name="fingerprint" size={36} color={ink} />
        )}
        <AppText variant="bodyMedium" style={{ color: ink }}>
          打卡
        </AppText>
      </Pressable>
      <AppText variant="subhead" tone="secondary" style={styles.status}>
        {record && `${getClockStatusLabel(record)} ${formatClockDisplayTime(record.clockTime)}`}
      </AppText>
    </View>
  );
}

const createStyles = ({ radii, spacing, typography }: AppTheme) =>
  StyleSheet.create({
    half: { flex: 1, alignItems: 'center', gap: spacing.space3 },
    disc: {
      width: 104,
      height: 104,
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.space1,
      borderRadius: radii.full,
    },
    pressed: { opacity: 0.8 },
    status: { minHeight: typography.subhead.lineHeight },
  });
