import { Animated, Pressable, StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, Avatar, useThemedStyles } from '../../ui';
import { pictureList } from '../../ui/lists/avatarRules';
import { useTextScale } from '../../ui/text/useTextScale';
import { swell, useLoop } from '../loop';
import type { SquareGroup } from './records';

const MOST_AVATARS = 9;

interface Props {
  group: SquareGroup;
  onPress(group: SquareGroup): void;
}

export function SquareGroupCard({ group, onPress }: Props) {
  const styles = useThemedStyles(createStyles);
  const scale = useTextScale();
  // From right to left, so that the earlier ones lie on top.
  const avatars = [...new Set(pictureList(group.avatar, true))].slice(0, MOST_AVATARS).reverse();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={group.groupName}
      style={({ pressed }) => [styles.card, pressed && styles.pressed]}
      onPress={() => onPress(group)}
    >
      <AppText variant="bodyMedium" numberOfLines={Math.ceil(scale)}>
        {group.groupName}
      </AppText>
      {avatars.length > 0 && (
        <View style={styles.avatars}>
          {avatars.map(uri => (
            <Avatar
              key={uri}
              circle
              noCache
              source={{ uri }}
              size={24}
              borderWidth={1.5}
              style={styles.avatar}
            />
          ))}
        </View>
      )}
      <View style={styles.size}>
        <GroupActivityBars />
        <AppText variant="caption" tone="tertiary">
          {group.memberCount}人
        </AppText>
      </View>
    </Pressable>
  );
}

/** Milliseconds: each bar begins a little after the one before it. */
const BAR_STARTS = [0, 140, 280];
const BAR_TIME = 640;
const LOOP_TIME = 920;

export function GroupActivityBars() {
  const styles = useThemedStyles(createStyles);
  const loop = useLoop(LOOP_TIME);
  return (
    <View aria-hidden testID="square-card-active-bars" style={styles.bars}>
      {BAR_STARTS.map(start => {
        const scaleY = swell(loop, 0.3, 1, [start / LOOP_TIME, (start + BAR_TIME) / LOOP_TIME]);
        return <Animated.View key={start} style={[styles.bar, { transform: [{ scaleY }] }]} />;
      })}
    </View>
  );
}

const createStyles = ({ colors, radii, shadows, spacing }: AppTheme) =>
  StyleSheet.create({
    card: {
      flexGrow: 1,
      justifyContent: 'space-between',
      gap: spacing.space2,
      padding: spacing.space3,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
      ...shadows.low,
    },
    pressed: { backgroundColor: colors.background.selected },
    avatars: { flexDirection: 'row-reverse' },
    avatar: { marginLeft: -12, borderColor: colors.surface.primary },
    size: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'flex-end',
      gap: spacing.space1,
    },
    bars: { flexDirection: 'row', gap: 2 },
    bar: {
      width: 2,
      height: 12,
      borderRadius: 1,
      transformOrigin: 'bottom',
      backgroundColor: colors.action.accent,
    },
  });
