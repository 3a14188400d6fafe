import {
  type DimensionValue,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { type AppTheme, useThemedStyles } from '../theme/theme';

interface SkeletonProps {
  width?: DimensionValue;
  height?: number;
  /** Rounds the ends; a disc when width and height are the same. */
  circle?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** Keeps the place of what is being loaded. */
export function Skeleton({ width = '100%', height = 16, circle = false, style }: SkeletonProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View
      style={[styles.block, { width, height }, circle && { borderRadius: height / 2 }, style]}
    />
  );
}

const createStyles = ({ colors, radii }: AppTheme) =>
  StyleSheet.create({
    block: {
      overflow: 'hidden',
      borderRadius: radii.xs,
      backgroundColor: colors.background.selected,
    },
  });
