import { Pressable } from 'react-native';
import { AppText, useAppTheme } from '../../ui';
import { Icon, type IconName } from '../../ui/icons/Icon';

interface Props {
  title: string;
  icon?: IconName;
  accessibilityLabel?: string;
  onPress(): void;
}

/** A blue word to press, in a header or at the head of a card. */
export function TextButton({ title, icon, accessibilityLabel = title, onPress }: Props) {
  const { colors, spacing } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      onPress={onPress}
      style={({ pressed }) => ({
        flexDirection: 'row',
        alignItems: 'center',
        gap: spacing.space1,
        minHeight: 44,
        paddingHorizontal: spacing.space2,
        opacity: pressed ? 0.6 : 1,
      })}
    >
      {icon && <Icon name={icon} size={18} color={colors.action.accent} />}
      <AppText variant="callout" style={{ color: colors.action.accent }}>
        {title}
      </AppText>
    </Pressable>
  );
}
