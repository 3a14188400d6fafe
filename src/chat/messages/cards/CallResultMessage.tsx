import { StyleSheet, View } from 'react-native';
import { formatCallResult, parseCallResultMetadata } from '../../../core/messages/preview';
import { AppText, type AppTheme, useThemedStyles } from '../../../ui';
import { Icon } from '../../../ui/icons/Icon';

interface Props {
  /** The message's extra. */
  metadata: unknown;
  isMine: boolean;
  /** Shown when the extra tells of no call. */
  fallback: string;
}

/** How a call ended. */
export function CallResultMessage({ metadata, isMine, fallback }: Props) {
  const styles = useThemedStyles(createStyles);
  const call = parseCallResultMetadata(metadata);
  const isVideo = call ? call.callType === 'video' : fallback.includes('视频');
  return (
    <View role="group" aria-label={isVideo ? '视频通话结果' : '语音通话结果'} style={styles.row}>
      <View role="img" aria-label={isVideo ? '视频通话图标' : '语音通话图标'}>
        <Icon name={isVideo ? 'video-outline' : 'phone-outline'} size={20} />
      </View>
      <AppText variant="callout" style={styles.text}>
        {formatCallResult(metadata, { isMine, fallback })}
      </AppText>
    </View>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2, minWidth: 128 },
    text: { flexShrink: 1, lineHeight: 22 },
  });
