import { memo, type ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, CheckMark, useThemedStyles } from '../../../ui';
import { pressOnSpace } from '../../../ui/keysAndMouse';
import type { AttendanceMemberUser } from '../records';
import { shownName } from './selection';

interface UserRowProps {
  user: AttendanceMemberUser;
  checked: boolean;
  tag?: ReactNode;
  note?: string;
  onPress(userId: string): void;
}

export const UserRow = memo(function UserRow(props: UserRowProps) {
  const { user, checked, tag, note } = props;
  const onPress = () => props.onPress(user.userId);
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={`选择成员${shownName(user)}`}
      aria-checked={checked}
      onPress={onPress}
      {...pressOnSpace(onPress)}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <CheckMark checked={checked} />
      <View style={styles.texts}>
        <View style={styles.nameLine}>
          <AppText variant="bodyMedium" numberOfLines={1} style={styles.name}>
            {shownName(user)}
          </AppText>
          {tag}
        </View>
        <AppText variant="subhead" tone="secondary">
          {`${user.mobilePhone ?? '-'} · ${user.organize ?? '-'}`}
        </AppText>
        {note && (
          <AppText variant="caption" tone="tertiary">
            {note}
          </AppText>
        )}
      </View>
    </Pressable>
  );
});

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      paddingHorizontal: spacing.space4,
      paddingVertical: spacing.space2,
      outlineOffset: -2,
    },
    pressed: { backgroundColor: colors.background.selected },
    texts: { flex: 1 },
    nameLine: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2 },
    name: { flexShrink: 1 },
  });
