import { useEffect, useState } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { nativeDriver } from '../../platform/screen/nativeDriver';
import { motion } from '../theme/theme';
import { LoadingSpinner } from './Loading';

/** Milliseconds. A spinner for a shorter wait would only flicker. */
const UNSEEN = 500;

/** In the middle of a page that waits for its content. */
export function PageSpinner(props: { text?: string; size?: 'small' | 'large' }) {
  const [opacity] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const appearing = Animated.timing(opacity, {
      toValue: 1,
      delay: UNSEEN,
      duration: motion.fast,
      useNativeDriver: nativeDriver,
      isInteraction: false,
    });
    appearing.start();
    return () => appearing.stop();
  }, [opacity]);
  return (
    <Animated.View style={[styles.page, { opacity }]}>
      <LoadingSpinner {...props} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  page: { flexGrow: 1, justifyContent: 'center', minHeight: 120 },
});
