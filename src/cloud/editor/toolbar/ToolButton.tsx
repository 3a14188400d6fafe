import { Pressable, StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, useAppTheme, useThemedStyles } from '../../../ui';
import { chosen } from '../../../ui/accessibility';
import { Icon } from '../../../ui/icons/Icon';
import type { Look } from './entries';

interface Props {
  look: Look;
  opensMore?: boolean;
  onPress(): void;
}

export function ToolButton({ look, opensMore, onPress }: Props) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const { label, icon, text, active, disabled } = look;
  const resting = disabled ? colors.text.disabled : colors.text.primary;
  const color = active ? colors.action.accent : resting;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      {...chosen(active)}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.button, active && styles.active, pressed && styles.pressed]}
    >
      {icon ? (
        <Icon name={icon} size={20} color={color} />
      ) : (
        <AppText variant="footnote" style={{ color }}>
          {text}
        </AppText>
      )}
      {opensMore && (
        <View style={styles.corner}>
          <Icon name="menu-down" size={12} color={colors.text.tertiary} />
        </View>
      )}
    </Pressable>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    button: {
      minWidth: 38,
      height: 38,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: spacing.space2,
      borderRadius: radii.md,
    },
    active: { backgroundColor: colors.background.subtle },
    pressed: { backgroundColor: colors.background.selected },
    corner: { position: 'absolute', right: 0, bottom: 0 },
  });
