import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, useThemedStyles } from '../ui';

interface Props {
  /** An avatar of 60, or a button that holds one. */
  picture: ReactNode;
  name: string;
  /** Lines below the name; what is no text is left out. */
  details?: readonly (string | false | null | undefined)[];
  /** Below those. */
  children?: ReactNode;
  trailing?: ReactNode;
}

/** The head of a page about one person. */
export function ProfileCard({ picture, name, details = [], children, trailing }: Props) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.card}>
      {picture}
      <View style={styles.texts}>
        <AppText variant="title2" numberOfLines={2}>
          {name}
        </AppText>
        {details.filter(Boolean).map(detail => (
          <AppText key={String(detail)} variant="subhead" tone="secondary" selectable>
            {detail}
          </AppText>
        ))}
        {children}
      </View>
      {trailing}
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    card: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space4,
      padding: spacing.space4,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
    texts: { flex: 1 },
  });
