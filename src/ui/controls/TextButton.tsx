import { ActivityIndicator, Pressable } from 'react-native';
import { Icon, type IconName } from '../icons/Icon';
import { AppText } from '../text/AppText';
import { useAppTheme } from '../theme/theme';

interface TextButtonProps {
  title: string;
  icon?: IconName;
  accessibilityLabel?: string;
  danger?: boolean;
  /** Something is still missing. It can be pressed, to hear what. */
  dimmed?: boolean;
  disabled?: boolean;
  /** A spinner stands in the place of the word. */
  loading?: boolean;
  onPress?(): void;
}

/** A blue word to press, in a header or at the head of a card. */
export function TextButton(props: TextButtonProps) {
  const { title, icon, accessibilityLabel = title, danger, dimmed, disabled, loading } = props;
  const { colors, spacing } = useAppTheme();
  const liveColor = danger ? colors.text.danger : colors.action.accent;
  const color = disabled ? colors.text.disabled : liveColor;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      aria-busy={loading}
      disabled={disabled || loading}
      onPress={props.onPress}
      style={({ pressed }) => ({
        flexDirection: 'row',
        alignItems: 'center',
        justifyContent: 'center',
        gap: spacing.space1,
        minWidth: 44,
        minHeight: 44,
        paddingHorizontal: spacing.space2,
        opacity: dimmed ? 0.4 : pressed ? 0.6 : 1,
      })}
    >
      {icon && <Icon name={icon} size={18} color={color} />}
      {loading ? (
        <ActivityIndicator color={color} />
      ) : (
        <AppText variant="callout" style={{ color }}>
          {title}
        </AppText>
      )}
    </Pressable>
  );
}
