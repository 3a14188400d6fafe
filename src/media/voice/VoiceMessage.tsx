/** A recording that plays at a tap, with its text once that was asked for. */
import { ActivityIndicator, Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import type { MessageExtra } from '../../core/messages/kinds';
import { AppText, type AppTheme, useAppTheme, useThemedStyles } from '../../ui';
import { SpeakerIcon } from './SpeakerIcon';
import { usePlayback } from './usePlayback';

type Transcription = Pick<MessageExtra, 'voiceText' | 'voiceTextLoading' | 'voiceTextError'>;

interface Props extends Transcription {
  /** Of the message that it is. */
  id?: string;
  /** Its address; a path of this phone until it is uploaded. */
  uri: string;
  /** Milliseconds. */
  duration: number;
  isMe?: boolean;
  onLongPress?(): void;
}

export function VoiceMessage({ id, uri, duration, isMe = false, onLongPress, ...text }: Props) {
  const styles = useThemedStyles(createStyles);
  const { isPlaying, toggle } = usePlayback(uri, id);
  const seconds = Math.max(0, duration / 1000);
  const width = Math.min(useWindowDimensions().width / 2, 50 + 2 * seconds);
  return (
    <View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${isPlaying ? '停止播放' : '播放'}语音 ${Math.ceil(seconds)} 秒`}
        onPress={toggle}
        onLongPress={onLongPress}
        style={styles.strip}
      >
        <View style={[styles.marks, isMe && styles.ownMarks, { minWidth: width }]}>
          <SpeakerIcon isPlaying={isPlaying} isMirrored={isMe} />
          <AppText>{`${Math.ceil(seconds)}"`}</AppText>
        </View>
      </Pressable>
      <Transcript {...text} />
    </View>
  );
}

function Transcript({ voiceText, voiceTextLoading, voiceTextError }: Transcription) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  if (!voiceText && !voiceTextLoading && !voiceTextError) return null;
  return (
    <View style={styles.transcript}>
      {voiceTextLoading ? (
        <ActivityIndicator accessibilityLabel="正在转换文字" color={colors.icon.secondary} />
      ) : (
        <AppText variant="callout" tone={voiceTextError ? 'tertiary' : 'primary'}>
          {voiceTextError ? '识别失败' : voiceText}
        </AppText>
      )}
    </View>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    // It reaches over the padding of the bubble, so that a tap anywhere on that plays.
    strip: {
      marginHorizontal: -12,
      marginVertical: -10,
      paddingHorizontal: 12,
      paddingVertical: 10,
    },
    marks: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2 },
    ownMarks: { flexDirection: 'row-reverse' },
    transcript: {
      marginTop: spacing.space2,
      paddingTop: spacing.space2,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.border.strong,
    },
  });
