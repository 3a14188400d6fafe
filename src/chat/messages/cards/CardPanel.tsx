/** The frame and the pieces that cards are made of. */
import type { ReactNode } from 'react';
import {
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { AppText, type AppTheme, Avatar, useThemedStyles } from '../../../ui';

/** No card in the middle of the conversation is wider. */
export const CARD_WIDTH = 300;

interface CardPanelProps
  extends Pick<PressableProps, 'onLongPress' | 'accessibilityLabel' | 'accessibilityHint'> {
  /** Makes the whole card one button, by default with all of its words as the name. */
  onPress?(): void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

export function CardPanel({ onPress, style, children, ...rest }: CardPanelProps) {
  const styles = useThemedStyles(createStyles);
  if (!onPress) return <View style={[styles.panel, style]}>{children}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      {...rest}
      onPress={onPress}
      style={({ pressed }) => [styles.panel, style, pressed && styles.pressed]}
    >
      {children}
    </Pressable>
  );
}

export function CardTitle({ children, lines = 2 }: { children: string; lines?: number }) {
  const styles = useThemedStyles(createStyles);
  return (
    <AppText numberOfLines={lines} style={styles.title}>
      {children}
    </AppText>
  );
}

/** A picture, and beside it a title with what the caller puts below. */
export function CardPerson(props: {
  avatar: string;
  /** Gives the letter that stands for a missing picture. */
  name: string;
  title: string;
  children?: ReactNode;
}) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.person}>
      <Avatar source={{ uri: props.avatar }} name={props.name} />
      <View style={styles.rest}>
        <CardTitle lines={1}>{props.title}</CardTitle>
        {props.children}
      </View>
    </View>
  );
}

/** Left out when there is no value. */
export function DetailRow(props: { label: string; value: ReactNode; labelWidth?: number }) {
  const styles = useThemedStyles(createStyles);
  const { label, value, labelWidth = 48 } = props;
  if (!value) return null;
  return (
    <View style={styles.detail}>
      <AppText variant="footnote" tone="tertiary" style={{ minWidth: labelWidth }}>
        {label}
      </AppText>
      {typeof value === 'string' ? (
        <AppText variant="footnote" style={styles.rest}>
          {value}
        </AppText>
      ) : (
        value
      )}
    </View>
  );
}

/** The lower part of a card, under a hairline. */
export function CardFoot({ children }: { children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  return <View style={styles.foot}>{children}</View>;
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    panel: {
      gap: spacing.space2,
      padding: spacing.space3,
      borderWidth: 1,
      borderColor: colors.border.default,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
    pressed: { opacity: 0.8 },
    title: { flexShrink: 1, fontWeight: '600' },
    person: { flexDirection: 'row', alignItems: 'center', gap: spacing.space3 },
    rest: { flex: 1 },
    detail: { flexDirection: 'row', gap: spacing.space2 },
    foot: {
      gap: spacing.space1,
      paddingTop: spacing.space2,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.border.default,
    },
  });
