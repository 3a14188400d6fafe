import { StyleSheet, View } from 'react-native';
import { useAppTheme } from '../../ui';

/** A thin line along the bottom edge of its parent. */
export function ProgressBar({ percent }: { percent: number }) {
  const { colors } = useAppTheme();
  return (
    <View role="progressbar" aria-valuenow={percent} style={styles.track}>
      <View style={{ flex: 1, width: `${percent}%`, backgroundColor: colors.action.accent }} />
    </View>
  );
}

const styles = StyleSheet.create({
  track: { position: 'absolute', right: 0, bottom: 0, left: 0, height: 3 },
});
