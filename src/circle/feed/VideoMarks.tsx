import { StyleSheet, View } from 'react-native';
import { AppText } from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { immersiveColors, radii, spacing } from '../../ui/theme/theme';

/** Lies over a still, and says that it is of a video. */
export function VideoMarks({ badge }: { badge: string }) {
  return (
    <View style={[StyleSheet.absoluteFill, styles.centre]}>
      <View style={styles.disc}>
        <Icon name="play" color={immersiveColors.text} />
      </View>
      {!!badge && (
        <AppText variant="caption" style={styles.badge}>
          {badge}
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  centre: { alignItems: 'center', justifyContent: 'center' },
  disc: {
    padding: spacing.space1,
    borderRadius: radii.full,
    backgroundColor: immersiveColors.overlay,
  },
  badge: {
    position: 'absolute',
    right: spacing.space1,
    bottom: spacing.space1,
    paddingHorizontal: spacing.space1,
    overflow: 'hidden',
    borderRadius: radii.xs,
    color: immersiveColors.text,
    backgroundColor: immersiveColors.overlay,
  },
});
