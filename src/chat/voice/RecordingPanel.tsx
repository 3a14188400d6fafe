import { StyleSheet, View } from 'react-native';
import { twoDigits } from '../../core/time/calendar';
import { AppText } from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { immersiveColors, radii, recordingColors, spacing } from '../../ui/theme/theme';
import { type RecordingState, statusOf } from './recording';

const ICONS = {
  voice: 'microphone',
  text: 'text-box-outline',
  cancel: 'trash-can-outline',
} as const;

/** While the finger is down: how long, how loud, and what lifting it will do. */
export function RecordingPanel(props: { state: RecordingState; levels: readonly number[] }) {
  const { state, levels } = props;
  const isCancelling = state.action === 'cancel';
  return (
    <View style={[styles.panel, isCancelling && styles.cancelling]}>
      <View style={styles.row}>
        <Icon name={ICONS[state.action]} size={30} color={immersiveColors.text} />
        <AppText variant="title2" style={[styles.text, styles.time]}>
          {formatDuration(state.position)}
        </AppText>
      </View>
      <View style={styles.wave}>
        {!isCancelling &&
          levels.map((level, bar) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its place
            <View key={bar} style={[styles.bar, { height: 4 + 40 * level }]} />
          ))}
      </View>
      {/* Said aloud, it would be in the recording. */}
      <AppText variant="bodyMedium" style={isCancelling ? styles.warning : styles.text}>
        {statusOf(state)}
      </AppText>
      <View style={styles.hints}>
        <AppText variant="caption" style={styles.hint}>
          ↑ 上滑取消
        </AppText>
        <AppText variant="caption" style={styles.hint}>
          → 右滑转文字
        </AppText>
      </View>
    </View>
  );
}

export function RecordingNotice({ text }: { text: string }) {
  return (
    <View style={styles.notice}>
      <Icon name="alert-circle-outline" size={34} color={immersiveColors.text} />
      <AppText role="alert" variant="subhead" style={styles.text}>
        {text}
      </AppText>
    </View>
  );
}

function formatDuration(milliseconds: number): string {
  const seconds = Math.floor(milliseconds / 1000);
  return `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)}`;
}

const box = {
  alignItems: 'center',
  justifyContent: 'center',
  gap: spacing.space2,
  padding: spacing.space4,
  borderRadius: radii.xl,
  backgroundColor: recordingColors.panel,
} as const;

const styles = StyleSheet.create({
  panel: { ...box, width: '80%', minHeight: 190 },
  cancelling: { backgroundColor: recordingColors.cancelPanel },
  notice: { ...box, width: 180, marginBottom: spacing.space10 },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2 },
  text: { color: immersiveColors.text, textAlign: 'center' },
  time: { fontVariant: ['tabular-nums'] },
  warning: { color: recordingColors.cancelText },
  wave: { flexDirection: 'row', alignItems: 'center', gap: 3, height: 44 },
  bar: { width: 3, borderRadius: 2, backgroundColor: recordingColors.wave },
  hints: { flexDirection: 'row', gap: spacing.space6 },
  hint: { color: immersiveColors.textMuted },
});
