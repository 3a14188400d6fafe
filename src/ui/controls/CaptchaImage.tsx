import { Image, Pressable, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { type AppTheme, useThemedStyles } from '../theme/theme';

interface CaptchaImageProps {
  /** Empty while there is no picture. */
  uri: string;
  onRefresh(): void;
  style?: StyleProp<ViewStyle>;
}

export function CaptchaImage({ uri, onRefresh, style }: CaptchaImageProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="刷新图形验证码"
      onPress={onRefresh}
      style={[styles.frame, style]}
    >
      {uri !== '' && <Image source={{ uri }} resizeMode="stretch" style={styles.picture} />}
    </Pressable>
  );
}

const createStyles = ({ colors, radii }: AppTheme) =>
  StyleSheet.create({
    frame: {
      width: 100,
      height: 48,
      overflow: 'hidden',
      borderWidth: 1,
      borderColor: colors.border.strong,
      borderRadius: radii.md,
      backgroundColor: colors.background.selected,
    },
    picture: { width: '100%', height: '100%' },
  });
