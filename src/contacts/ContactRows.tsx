/** The rows of the contact list. Their heights are given, so that the list can jump to any of them. */
import { memo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, Avatar, Skeleton, useThemedStyles } from '../ui';
import { subheading } from '../ui/accessibility';
import type { Contact } from './contacts';

export const LetterItem = memo(function LetterItem(props: { letter: string; height?: number }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={[styles.letter, { height: props.height }]}>
      <AppText variant="footnote" tone="tertiary" {...subheading}>
        {props.letter}
      </AppText>
    </View>
  );
});

interface ContactItemProps {
  contact: Contact;
  height?: number;
  onOpen(userId: string): void;
}

export const ContactItem = memo(function ContactItem({
  contact: { friend, name },
  height,
  onOpen,
}: ContactItemProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={name}
      onPress={() => onOpen(friend.userId)}
      style={({ pressed }) => [styles.contact, { height }, pressed && styles.pressed]}
    >
      <Avatar source={{ uri: friend.avatar }} name={name} size={44} />
      <View style={styles.texts}>
        <AppText variant="bodyMedium" numberOfLines={1}>
          {name}
        </AppText>
        {!!friend.signature && (
          <AppText variant="footnote" tone="tertiary" numberOfLines={1}>
            {friend.signature}
          </AppText>
        )}
      </View>
    </Pressable>
  );
});

/** While there is nothing to show yet. */
export function ContactSkeleton() {
  const styles = useThemedStyles(createStyles);
  return (
    <View aria-busy accessibilityLabel="加载中">
      {Array.from({ length: 8 }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they are all the same
        <View key={index} style={[styles.contact, { height: 60 }]}>
          <Skeleton width={44} height={44} />
          <View style={styles.skeletonTexts}>
            <Skeleton width="45%" height={14} />
            <Skeleton width="25%" height={12} />
          </View>
        </View>
      ))}
    </View>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    letter: {
      justifyContent: 'center',
      paddingHorizontal: spacing.space4,
      backgroundColor: colors.background.grouped,
    },
    contact: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      paddingLeft: spacing.space4,
      // Clear of the letters at the side.
      paddingRight: spacing.space8,
      backgroundColor: colors.surface.primary,
      // Rows fill the list from edge to edge: outside of them the focus would not be seen.
      outlineOffset: -2,
    },
    pressed: { backgroundColor: colors.background.selected },
    texts: { flex: 1 },
    skeletonTexts: { flex: 1, gap: spacing.space2 },
  });
