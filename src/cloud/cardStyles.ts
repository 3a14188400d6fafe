import { StyleSheet } from 'react-native';
import type { AppTheme } from '../ui';

/** For the pages that are a column of cards on grey. */
export const cardStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    column: { gap: spacing.space4, padding: spacing.space4 },
    card: {
      gap: spacing.space3,
      padding: spacing.space4,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.space3 },
    /** The card's own gap stands below it. */
    field: { marginBottom: 0 },
    wide: { flex: 1, minWidth: 0 },
  });
