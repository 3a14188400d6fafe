import { Image, Pressable, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { AppText } from '../text/AppText';
import { type AppTheme, useThemedStyles } from '../theme/theme';

interface CaptchaImageProps {
  /** Empty while there is no picture. */
  uri: string;
  /** The picture could not be fetched. */
  hasFailed?: boolean;
  onRefresh(): void;
  style?: StyleProp<ViewStyle>;
}

export function CaptchaImage({ uri, hasFailed, onRefresh, style }: CaptchaImageProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="刷新图形验证码"
      onPress={onRefresh}
      style={[styles.frame, style]}
    >
      {uri !== '' && <Image source={{ uri }} resizeMode="stretch" style={styles.picture} />}
      {hasFailed && (
        <AppText variant="caption" tone="secondary">
          {'加载失败\n点击重试'}
        </AppText>
      )}
    </Pressable>
  );
}

const createStyles = ({ colors, radii }: AppTheme) =>
  StyleSheet.create({
    frame: {
      width: 100,
      height: 48,
      alignItems: 'center',
      justifyContent: 'center',
      overflow: 'hidden',
      borderWidth: 1,
      borderColor: colors.border.strong,
      borderRadius: radii.md,
      backgroundColor: colors.background.selected,
    },
    picture: { width: '100%', height: '100%' },
  });
