import { useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { useAuthStore } from '../../auth/authStore';
import type { MatchedUser } from '../../im/groups/groupApi';
import { AppText, type AppTheme, Avatar, useThemedStyles } from '../../ui';
import { ENDLESS } from '../../ui/endless';

const ORBIT = 100;
/** Milliseconds until each ring first sets out, and for its way. */
const RING_DELAYS = [0, 500, 1000];
const RING_TIME = 1500;

/** The user in the middle; those who were found around, clockwise from the top. */
export function Radar({
  users,
  isSearching,
}: {
  users: readonly MatchedUser[];
  isSearching: boolean;
}) {
  const styles = useThemedStyles(createStyles);
  const own = useAuthStore(state => state.user);
  return (
    <View style={styles.radar}>
      {isSearching && RING_DELAYS.map(delay => <Ring key={delay} delay={delay} />)}
      <Avatar source={{ uri: own?.avatar }} name={own?.nickname} size={64} />
      {users.map(({ userId, nickname, avatar }, index) => {
        const angle = (index * 2 * Math.PI) / users.length - Math.PI / 2;
        const transform = [
          { translateX: ORBIT * Math.cos(angle) },
          { translateY: ORBIT * Math.sin(angle) },
        ];
        return (
          <View key={userId} style={[styles.user, { transform }]}>
            <Avatar source={{ uri: avatar }} name={nickname} size={50} />
            <AppText variant="caption" tone="secondary" numberOfLines={1}>
              {nickname}
            </AppText>
          </View>
        );
      })}
    </View>
  );
}

function Ring({ delay }: { delay: number }) {
  const styles = useThemedStyles(createStyles);
  const [way] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const spread = Animated.timing(way, {
      toValue: 1,
      duration: RING_TIME,
      easing: Easing.out(Easing.ease),
      ...ENDLESS,
    });
    const pulse = Animated.sequence([Animated.delay(delay), Animated.loop(spread)]);
    pulse.start();
    return () => pulse.stop();
  }, [way, delay]);
  const between = (from: number, to: number) =>
    way.interpolate({ inputRange: [0, 1], outputRange: [from, to] });
  return (
    <Animated.View
      style={[styles.ring, { opacity: between(0.6, 0), transform: [{ scale: between(0.5, 2.5) }] }]}
    />
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    // Room for the rings at their widest.
    radar: { width: 300, height: 300, alignItems: 'center', justifyContent: 'center' },
    ring: {
      position: 'absolute',
      width: 120,
      height: 120,
      borderWidth: 1,
      borderColor: colors.action.accent,
      borderRadius: radii.full,
    },
    user: { position: 'absolute', width: 60, alignItems: 'center', gap: spacing.space1 },
  });
