import { Pressable, StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, Button, useAppTheme, useThemedStyles } from '../ui';
import { subheading } from '../ui/accessibility';
import { Icon } from '../ui/icons/Icon';
import { Backdrop, Overlay } from '../ui/overlays/Overlay';

interface Props {
  visible: boolean;
  /** The chooser stays until its owner hides it. */
  onSelect(callType: 'audio' | 'video'): void;
  onCancel(): void;
}

const TITLE = '选择通话方式';

const OPTIONS = [
  { callType: 'audio', icon: 'phone', title: '语音通话', hint: '仅使用声音' },
  { callType: 'video', icon: 'video', title: '视频通话', hint: '开启摄像头' },
] as const;

/** Asks whether somebody is to be called by voice or by video. */
export function CallTypeModal({ visible, onSelect, onCancel }: Props) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  return (
    <Overlay visible={visible} title={TITLE} onClose={onCancel} style={styles.layer}>
      <View accessibilityViewIsModal style={styles.card}>
        <View style={styles.heading}>
          <AppText variant="headline" {...subheading}>
            {TITLE}
          </AppText>
          <AppText variant="subhead" tone="tertiary">
            选择一种方式开始通话
          </AppText>
        </View>
        <View style={styles.options}>
          {OPTIONS.map(({ callType, icon, title, hint }) => (
            <Pressable
              key={callType}
              accessibilityRole="button"
              accessibilityLabel={title}
              onPress={() => onSelect(callType)}
              style={({ pressed }) => [styles.option, pressed && styles.pressed]}
            >
              <View style={styles.badge}>
                <Icon name={icon} color={colors.action.accent} />
              </View>
              <AppText variant="bodyMedium">{title}</AppText>
              <AppText variant="caption" tone="tertiary">
                {hint}
              </AppText>
            </Pressable>
          ))}
        </View>
        <Button title="取消" type="ghost" onPress={onCancel} />
      </View>
      <Backdrop label="关闭通话方式弹窗" onPress={onCancel} />
    </Overlay>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    layer: { alignItems: 'center', justifyContent: 'center', padding: spacing.space6 },
    card: {
      zIndex: 1,
      gap: spacing.space4,
      width: '100%',
      maxWidth: 360,
      padding: spacing.space4,
      borderRadius: radii.xl,
      backgroundColor: colors.surface.primary,
    },
    heading: { alignItems: 'center', gap: spacing.space1 },
    options: { flexDirection: 'row', gap: spacing.space3 },
    option: {
      flex: 1,
      alignItems: 'center',
      gap: spacing.space1,
      padding: spacing.space4,
      borderWidth: 1,
      borderColor: colors.border.default,
      borderRadius: radii.lg,
    },
    pressed: { backgroundColor: colors.background.selected },
    badge: {
      marginBottom: spacing.space1,
      padding: spacing.space3,
      borderRadius: radii.full,
      backgroundColor: colors.background.accentSoft,
    },
  });
