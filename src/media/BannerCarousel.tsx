import { useFocusEffect } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import {
  Image,
  Pressable,
  ScrollView,
  type ScrollViewInstance,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { openJumpTarget, parseJumpTarget } from '../core/navigation/jumpTargets';
import { useRefetchOnFocus } from '../core/query/useRefetchOnFocus';
import { type BannerItem, bannerQuery } from '../im/homeApi';
import { type AppTheme, sideways, useThemedStyles } from '../ui';

const INTERVAL = 4000;
/** Android doesn't say when the system takes a finger's drag away, to go back for instance. */
const LONGEST_HOLD = 20_000;
/** Width by height, until the first picture's own is known. */
const USUAL_RATIO = 2.35;

/** The banners that the server has for a place in the app; nothing when it has none. */
export function BannerCarousel({ scene, style }: { scene: number; style?: StyleProp<ViewStyle> }) {
  const query = useQuery(bannerQuery(scene));
  // A tab never closes, and a phone keeps the app for days.
  useRefetchOnFocus(query);
  const banners = query.data?.filter(({ image }) => image) ?? [];
  // Other banners begin anew, at the first.
  const key = banners.map(({ id }) => id).join();
  return banners.length > 0 && <Strip key={key} banners={banners} style={style} />;
}

function Strip({ banners, style }: { banners: BannerItem[]; style?: StyleProp<ViewStyle> }) {
  const styles = useThemedStyles(createStyles);
  const strip = useRef<ScrollViewInstance>(null);
  const heldUntil = useRef(0);
  const [width, setWidth] = useState(0);
  const [current, setCurrent] = useState(0);
  const aspectRatio = useAspectRatio(banners[0]?.image);
  const isMoving = banners.length > 1 && width > 0;

  const advance = useEffectEvent(() => {
    if (Date.now() < heldUntil.current) return;
    strip.current?.scrollTo({ x: ((current + 1) % banners.length) * width });
  });
  useFocusEffect(
    useCallback(() => {
      if (!isMoving) return;
      const timer = setInterval(() => advance(), INTERVAL);
      return () => clearInterval(timer);
    }, [isMoving]),
  );
  const hold = (held: boolean) => () => {
    heldUntil.current = held ? Date.now() + LONGEST_HOLD : 0;
  };

  return (
    <View
      style={[styles.box, { aspectRatio }, style]}
      onLayout={event => setWidth(event.nativeEvent.layout.width)}
    >
      <ScrollView
        ref={strip}
        {...sideways}
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={100}
        onScroll={event => {
          if (width > 0) setCurrent(Math.round(event.nativeEvent.contentOffset.x / width));
        }}
        onTouchStart={hold(true)}
        onTouchEnd={hold(false)}
        onTouchCancel={hold(false)}
        // Android cancels the touch when a drag begins.
        onScrollBeginDrag={hold(true)}
        onScrollEndDrag={hold(false)}
      >
        {banners.map(({ id, image, url }, index) => (
          <Pressable
            key={id}
            accessibilityRole="button"
            accessibilityLabel={banners.length > 1 ? `海报 ${index + 1}` : '海报'}
            onPress={() => openJumpTarget(parseJumpTarget(url))}
          >
            <Image source={{ uri: image }} resizeMode="cover" style={{ width, aspectRatio }} />
          </Pressable>
        ))}
      </ScrollView>
      {banners.length > 1 && (
        <View style={styles.dots}>
          {banners.map(({ id }, index) => (
            <View key={id} style={[styles.dot, index === current && styles.currentDot]} />
          ))}
        </View>
      )}
    </View>
  );
}

function useAspectRatio(uri = ''): number {
  const [ratio, setRatio] = useState(USUAL_RATIO);
  useEffect(() => {
    Image.getSize(
      uri,
      (width, height) => {
        if (width > 0 && height > 0) setRatio(width / height);
      },
      () => {},
    );
  }, [uri]);
  return ratio;
}

const createStyles = ({ colors, radii }: AppTheme) =>
  StyleSheet.create({
    box: {
      width: '100%',
      overflow: 'hidden',
      borderRadius: radii.lg,
      backgroundColor: colors.background.selected,
    },
    dots: {
      position: 'absolute',
      bottom: 8,
      left: 0,
      right: 0,
      flexDirection: 'row',
      justifyContent: 'center',
      gap: 5,
      pointerEvents: 'none',
    },
    dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: 'rgba(255, 255, 255, 0.5)' },
    currentDot: { backgroundColor: '#FFFFFF' },
  });
