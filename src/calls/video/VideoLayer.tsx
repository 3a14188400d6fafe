import { StyleSheet, View } from 'react-native';
import { StreamView } from '../../platform/video/rtc';
import { AppText } from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { immersiveColors, spacing } from '../../ui/theme/theme';
import type { Call } from '../callMachine';
import { useVideoStreams } from './videoStreams';

/** The other side over the whole screen, and the user in a corner. */
export function VideoLayer({ isRemoteVideoAvailable, isCameraEnabled, isFrontCamera }: Call) {
  const { own, remote } = useVideoStreams();
  return (
    <View style={[StyleSheet.absoluteFill, styles.panel]}>
      {remote && (
        <StreamView stream={remote} accessibilityLabel="对方画面" style={StyleSheet.absoluteFill} />
      )}
      <View style={styles.shade} />
      {!isRemoteVideoAvailable && (
        <View style={[StyleSheet.absoluteFill, styles.panel]}>
          <Icon name="video-off" size={40} color={immersiveColors.textMuted} />
          <AppText variant="callout" style={styles.notice}>
            对方已关闭摄像头
          </AppText>
        </View>
      )}
      <View style={[styles.panel, styles.own]}>
        {own && (
          <StreamView
            stream={own}
            accessibilityLabel="我的画面"
            isMirrored={isFrontCamera}
            isOnTop
            style={StyleSheet.absoluteFill}
          />
        )}
        {!isCameraEnabled && <Icon name="video-off" color={immersiveColors.textMuted} />}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  panel: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.space2,
    backgroundColor: immersiveColors.video,
  },
  // The white titles at the foot stay readable over a bright picture, however low the screen is.
  shade: {
    position: 'absolute',
    inset: 0,
    backgroundImage: `linear-gradient(to top, ${immersiveColors.video}d9, ${immersiveColors.video}a6 220px, transparent 400px)`,
  },
  notice: { color: immersiveColors.textMuted },
  own: {
    position: 'absolute',
    top: 56,
    right: 16,
    width: 110,
    height: 160,
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: immersiveColors.border,
    borderRadius: 12,
    backgroundColor: immersiveColors.surface,
  },
});
