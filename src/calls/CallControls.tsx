import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '../ui';
import { Icon, type IconName } from '../ui/icons/Icon';
import { pressOnSpace } from '../ui/keysAndMouse';
import { immersiveColors, radii, spacing } from '../ui/theme/theme';
import type { CallController } from './useCall';

const { danger, success, surfacePressed, text, background } = immersiveColors;

export function CallControls(call: CallController) {
  if (call.callState === 'ended') return null;
  if (call.callState === 'ringing') {
    return (
      <View style={styles.row}>
        <RoundButton title="拒绝" icon="phone-hangup" color={danger} onPress={call.rejectCall} />
        <RoundButton title="接听" icon="phone" color={success} onPress={call.acceptCall} />
      </View>
    );
  }
  return (
    <>
      {call.callState === 'connected' && <SwitchButtons {...call} />}
      <RoundButton title="挂断" icon="phone-hangup" color={danger} onPress={call.hangup} />
    </>
  );
}

function SwitchButtons(call: CallController) {
  const { currentCall, isMuted, isSpeaker, isCameraEnabled } = call;
  return (
    <View style={styles.row}>
      <RoundButton
        title="静音"
        icon={isMuted ? 'microphone-off' : 'microphone'}
        isOn={isMuted}
        onPress={call.toggleMute}
      />
      {currentCall?.callType === 'video' ? (
        <>
          <RoundButton
            title="摄像头"
            label={isCameraEnabled ? '关闭摄像头' : '打开摄像头'}
            icon={isCameraEnabled ? 'video' : 'video-off'}
            color={isCameraEnabled ? surfacePressed : text}
            onPress={call.toggleCamera}
          />
          <RoundButton
            title="翻转"
            label="切换摄像头"
            icon="camera-flip"
            onPress={call.switchCamera}
          />
        </>
      ) : (
        <RoundButton
          title="免提"
          icon="volume-high"
          isOn={isSpeaker}
          onPress={call.toggleSpeaker}
        />
      )}
    </View>
  );
}

interface RoundButtonProps {
  title: string;
  /** For who can't see it, where the title does not say what a press does. */
  label?: string;
  icon: IconName;
  color?: string;
  /** Makes it a switch. */
  isOn?: boolean;
  onPress(): void;
}

function RoundButton({ title, label = title, icon, isOn, onPress, ...own }: RoundButtonProps) {
  const color = own.color ?? (isOn ? text : surfacePressed);
  return (
    <Pressable
      role={isOn === undefined ? 'button' : 'switch'}
      aria-label={label}
      aria-checked={isOn}
      onPress={onPress}
      {...(isOn !== undefined && pressOnSpace(onPress))}
      style={({ pressed }) => [styles.button, pressed && styles.pressed]}
    >
      <View style={[styles.circle, { backgroundColor: color }]}>
        <Icon name={icon} size={28} color={color === text ? background : text} />
      </View>
      <AppText variant="footnote" style={styles.title}>
        {title}
      </AppText>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'space-evenly' },
  button: { alignSelf: 'center', alignItems: 'center', gap: spacing.space2 },
  pressed: { opacity: 0.7 },
  circle: {
    width: 64,
    height: 64,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.full,
  },
  title: { color: text },
});
