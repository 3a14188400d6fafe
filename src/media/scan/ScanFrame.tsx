import { useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { AppText } from '../../ui';
import { ENDLESS } from '../../ui/endless';
import { LinkText } from '../../ui/text/LinkText';
import { immersiveColors, spacing } from '../../ui/theme/theme';

const SIDE = 220;
const MARK = 3;
/** Milliseconds from the top of the frame to its bottom. */
const SWEEP = 2000;

const CORNERS = Object.entries({
  topLeft: { top: 0, left: 0, borderTopWidth: MARK, borderLeftWidth: MARK },
  topRight: { top: 0, right: 0, borderTopWidth: MARK, borderRightWidth: MARK },
  bottomLeft: { bottom: 0, left: 0, borderBottomWidth: MARK, borderLeftWidth: MARK },
  bottomRight: { bottom: 0, right: 0, borderBottomWidth: MARK, borderRightWidth: MARK },
});

/** Dims the picture except for a square, with twice the room below it as above. */
export function ScanFrame(props: {
  hint: string;
  isScanning: boolean;
  onOpenSettings?(): Promise<void>;
}) {
  const { hint, isScanning, onOpenSettings } = props;
  return (
    <View style={StyleSheet.absoluteFill}>
      <View style={styles.dim} />
      <View style={styles.middle}>
        <View style={styles.dim} />
        <View style={styles.frame}>
          {CORNERS.map(([name, corner]) => (
            <View key={name} style={[styles.corner, corner]} />
          ))}
          {isScanning && <Line />}
        </View>
        <View style={styles.dim} />
      </View>
      <View style={[styles.dim, styles.below]}>
        <AppText variant="subhead" style={styles.hint}>
          {hint}
        </AppText>
        {onOpenSettings && (
          <LinkText onPress={() => void onOpenSettings().catch(() => {})} style={styles.link}>
            去设置
          </LinkText>
        )}
      </View>
    </View>
  );
}

function Line() {
  const [translateY] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const sweeping = Animated.loop(
      Animated.timing(translateY, {
        toValue: SIDE - 4,
        duration: SWEEP,
        easing: Easing.linear,
        ...ENDLESS,
      }),
    );
    sweeping.start();
    return () => sweeping.stop();
  }, [translateY]);
  return <Animated.View style={[styles.line, { transform: [{ translateY }] }]} />;
}

const styles = StyleSheet.create({
  dim: { flex: 1, backgroundColor: immersiveColors.overlay },
  middle: { flexDirection: 'row' },
  below: { flex: 2 },
  frame: { width: SIDE, height: SIDE },
  corner: { position: 'absolute', width: 24, height: 24, borderColor: immersiveColors.accent },
  line: { height: 2, marginHorizontal: 4, backgroundColor: immersiveColors.accent },
  hint: { margin: spacing.space6, textAlign: 'center', color: immersiveColors.text },
  link: { alignSelf: 'center', padding: spacing.space2, color: immersiveColors.accent },
});
