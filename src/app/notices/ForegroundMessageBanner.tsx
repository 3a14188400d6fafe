import { useEffect, useState } from 'react';
import { Animated, PanResponder, Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { navigateToChat } from '../../core/navigation/navigation';
import { useGroupStore } from '../../im/groups/groupStore';
import { type MessageBannerData, useMessageBannerStore } from '../../im/messages/banner';
import { findContact, useFriendStore } from '../../im/people/friendStore';
import { personOfFriend } from '../../people/person';
import { sounds } from '../../platform/audio/sounds';
import { aboveDialogs } from '../../platform/dialogs/aboveDialogs';
import { closeDialogs } from '../../platform/dialogs/turns';
import { nativeDriver } from '../../platform/screen/nativeDriver';
import { AppText, type AppTheme, Avatar, useAppTheme, useThemedStyles } from '../../ui';
import { Said } from '../../ui/accessibility';
import { slideTime } from '../../ui/theme/slideTime';

const ABOVE_THE_SCREEN = -96;
const SHOWN_FOR = 4000;
const SWIPED_AWAY = -32;

/** Announces a new message over every screen: a tap opens its conversation, a swipe removes it. */
export function ForegroundMessageBanner() {
  const banner = useMessageBannerStore(state => state.banner);
  return banner && aboveDialogs(<Card banner={banner} />);
}

/** The first message of a new friend or group comes before the list that names them. */
function useLooks({ conversationId, isGroup, title, avatar }: MessageBannerData) {
  const friend = useFriendStore(state => findContact(state, conversationId));
  const group = useGroupStore(({ groups }) => groups.find(({ id }) => id === conversationId));
  const known = isGroup
    ? group && { name: group.groupName, avatar: group.avatar }
    : friend && personOfFriend(friend);
  return {
    title: (title === conversationId && known?.name) || title,
    avatar: avatar ?? known?.avatar,
  };
}

function Card({ banner }: { banner: MessageBannerData }) {
  const { title, avatar } = useLooks(banner);
  const { motion } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const { top } = useSafeAreaInsets();
  const [offset] = useState(() => new Animated.Value(ABOVE_THE_SCREEN));
  const [opacity] = useState(() => new Animated.Value(0));
  const [swipe] = useState(() => swipeAway(offset));
  const { hideBanner } = useMessageBannerStore.getState();
  const words = `${title}：${banner.content}`;
  const isSaid = !sounds.areUnwanted();

  // biome-ignore lint/correctness/useExhaustiveDependencies: each message slides in anew, also a second one of the same conversation
  useEffect(() => {
    offset.setValue(ABOVE_THE_SCREEN);
    opacity.setValue(0);
    Animated.parallel([
      Animated.timing(offset, {
        toValue: 0,
        duration: slideTime(motion.normal),
        useNativeDriver: nativeDriver,
      }),
      Animated.timing(opacity, {
        toValue: 1,
        duration: motion.fast,
        useNativeDriver: nativeDriver,
      }),
    ]).start();
    const timer = setTimeout(hideBanner, SHOWN_FOR);
    return () => clearTimeout(timer);
  }, [banner, offset, opacity, motion, hideBanner]);

  return (
    <Animated.View
      {...swipe.panHandlers}
      role="alert"
      aria-live={isSaid ? 'polite' : 'off'}
      style={[styles.card, { top: top + 8, opacity, transform: [{ translateY: offset }] }]}
    >
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={words}
        onPress={() => {
          if (swipe.isPulled()) return;
          hideBanner();
          const { conversationId: sessionId, isGroup } = banner;
          void closeDialogs().then(() => navigateToChat({ sessionId, name: title, isGroup }));
        }}
        style={({ pressed }) => [styles.row, pressed && styles.pressed]}
      >
        <Avatar source={{ uri: avatar }} name={title} size={44} isGroup={banner.isGroup} />
        <View style={styles.texts}>
          <AppText variant="body" numberOfLines={1}>
            {title}
          </AppText>
          <AppText variant="subhead" tone="secondary" numberOfLines={1}>
            {banner.content}
          </AppText>
        </View>
      </Pressable>
      {isSaid && <Said words={words} />}
    </Animated.View>
  );
}

/** The card follows a finger upwards, and leaves with it or springs back. */
function swipeAway(offset: Animated.Value) {
  /** How far the finger had come when the card began to follow: the gesture counts from there. */
  let start = 0;
  let isPulled = false;
  const springBack = () => {
    Animated.spring(offset, { toValue: 0, useNativeDriver: nativeDriver }).start();
    // A browser follows the end of a pull with a click, which is no tap.
    setTimeout(() => {
      isPulled = false;
    }, 0);
  };
  const { panHandlers } = PanResponder.create({
    onMoveShouldSetPanResponder: (_, { dx, dy }) => {
      start = dy;
      return dy < -6 && Math.abs(dy) > Math.abs(dx);
    },
    onPanResponderGrant: () => {
      isPulled = true;
    },
    onPanResponderMove: (_, { dy }) => offset.setValue(Math.min(0, start + dy)),
    onPanResponderRelease: (_, { dy }) => {
      if (start + dy <= SWIPED_AWAY) useMessageBannerStore.getState().hideBanner();
      else springBack();
    },
    onPanResponderTerminate: springBack,
  });
  return { panHandlers, isPulled: () => isPulled };
}

const createStyles = ({ colors, radii, shadows, spacing }: AppTheme) =>
  StyleSheet.create({
    card: {
      ...shadows.medium,
      position: 'absolute',
      left: spacing.space3,
      right: spacing.space3,
      zIndex: 10000,
      overflow: 'hidden',
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.border.default,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
    row: {
      minHeight: 68,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: spacing.space3,
    },
    pressed: { backgroundColor: colors.background.selected },
    texts: { flex: 1, marginLeft: spacing.space3, gap: spacing.space1 },
  });
