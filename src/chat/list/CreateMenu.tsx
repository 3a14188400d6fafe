/** The "+" of the conversation list, and its menu. */
import { type ComponentRef, useRef, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { openRoute } from '../../core/navigation/navigation';
import type { RouteName } from '../../core/navigation/routes';
import { AppText, type AppTheme, Divider, IconButton, useThemedStyles } from '../../ui';
import { Icon, type IconName } from '../../ui/icons/Icon';
import { Backdrop, Overlay } from '../../ui/overlays/Overlay';

const ENTRIES: readonly { label: string; icon: IconName; route: RouteName }[] = [
  { label: '发起群聊', icon: 'account-multiple-outline', route: 'GroupCreate' },
  { label: '添加好友', icon: 'account-plus-outline', route: 'AddFriend' },
  { label: '扫一扫', icon: 'line-scan', route: 'Scan' },
];

const GAP = 6;

export function CreateMenu() {
  const styles = useThemedStyles(createStyles);
  const button = useRef<ComponentRef<typeof View>>(null);
  /** Null while the menu is closed. */
  const [top, setTop] = useState<number | null>(null);
  const open = () =>
    button.current?.measureInWindow((_x, y, _width, height) => setTop(y + height + GAP));
  const close = () => setTop(null);
  return (
    <View ref={button} collapsable={false}>
      <IconButton icon="plus-circle-outline" accessibilityLabel="新建" onPress={open} />
      {top !== null && (
        <Overlay visible title="新建" onClose={close} style={styles.layer}>
          <View accessibilityViewIsModal style={[styles.card, { top }]}>
            {ENTRIES.map(({ label, icon, route }, place) => (
              <View key={route}>
                {place > 0 && <Divider />}
                <Pressable
                  accessibilityRole="button"
                  accessibilityLabel={label}
                  onPress={() => {
                    close();
                    openRoute(route);
                  }}
                  style={({ pressed }) => [styles.entry, pressed && styles.pressed]}
                >
                  <Icon name={icon} />
                  <AppText variant="bodyMedium">{label}</AppText>
                </Pressable>
              </View>
            ))}
          </View>
          <Backdrop onPress={close} />
        </Overlay>
      )}
    </View>
  );
}

const createStyles = ({ colors, radii, shadows, spacing }: AppTheme) =>
  StyleSheet.create({
    layer: { backgroundColor: 'transparent' },
    card: {
      position: 'absolute',
      zIndex: 1,
      right: spacing.space4,
      minWidth: 192,
      paddingVertical: spacing.space1,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.border.strong,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
      ...shadows.medium,
    },
    entry: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      minHeight: 52,
      paddingHorizontal: spacing.space4,
      outlineOffset: -2,
    },
    pressed: { backgroundColor: colors.background.selected },
  });
