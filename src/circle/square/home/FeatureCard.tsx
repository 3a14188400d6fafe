import { Pressable, StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, useThemedStyles } from '../../../ui';
import { Icon, type IconName } from '../../../ui/icons/Icon';
import { immersiveColors } from '../../../ui/theme/theme';
import { Bubbles, type Gradient } from '../../artwork';

export type FeatureVariant = 'match' | 'quiz' | 'hot' | 'latest';

interface Feature {
  title: string;
  subtitle: string;
  /** Large cards have one. */
  action?: string;
  icon: IconName;
  colors: Gradient;
}

const FEATURES: Record<FeatureVariant, Feature> = {
  match: {
    title: '奇迹匹配',
    subtitle: '奇迹般偶然匹配',
    action: '开始匹配',
    icon: 'creation',
    colors: ['#2F6BEA', '#45A8F5'],
  },
  quiz: {
    title: '蒙面答题',
    subtitle: '答对了，才能解开群名，加入群组',
    action: '开始答题',
    icon: 'drama-masks',
    colors: ['#6A45DD', '#B565E8'],
  },
  hot: {
    title: '火热排行榜',
    subtitle: '当下最火热的公开群组',
    icon: 'fire',
    colors: ['#DB3E3E', '#F58A3C'],
  },
  latest: {
    title: '最新群组',
    subtitle: '最新创建的群组',
    icon: 'sprout',
    colors: ['#0E8566', '#3CBC8D'],
  },
};

interface Props {
  variant: FeatureVariant;
  /** In place of a large card's own; empty for none. */
  actionLabel?: string;
  onPress(variant: FeatureVariant): void;
}

export function FeatureCard({ variant, actionLabel, onPress }: Props) {
  const styles = useThemedStyles(createStyles);
  const { title, subtitle, action, icon, colors } = FEATURES[variant];
  const pill = action && (actionLabel ?? action);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={title}
      style={({ pressed }) => [styles.card, !!action && styles.large, pressed && styles.pressed]}
      onPress={() => onPress(variant)}
    >
      <Bubbles colors={colors} />
      <View style={[styles.emblem, action ? styles.low : styles.high]}>
        <Icon name={icon} size={action ? 44 : 28} color={immersiveColors.text} />
      </View>
      <View style={styles.texts}>
        <AppText variant={action ? 'title2' : 'headline'} style={styles.white}>
          {title}
        </AppText>
        <AppText variant="caption" style={styles.white}>
          {subtitle}
        </AppText>
      </View>
      {!!pill && (
        <View style={styles.pill}>
          <AppText variant="footnote">{pill}</AppText>
        </View>
      )}
    </Pressable>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    card: {
      flexGrow: 1,
      justifyContent: 'center',
      minHeight: 72,
      padding: spacing.space3,
      overflow: 'hidden',
      borderRadius: radii.lg,
    },
    large: { justifyContent: 'space-between', minHeight: 140 },
    pressed: { opacity: 0.8 },
    emblem: { position: 'absolute', right: spacing.space2, opacity: 0.6 },
    low: { bottom: spacing.space2 },
    // Beside the title, which is shorter than the line below it.
    high: { top: spacing.space2 },
    texts: { gap: spacing.space1 },
    white: { color: immersiveColors.text },
    pill: {
      alignSelf: 'flex-start',
      paddingHorizontal: spacing.space3,
      paddingVertical: spacing.space1,
      borderRadius: radii.full,
      backgroundColor: colors.surface.primary,
    },
  });
