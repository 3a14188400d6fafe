import type { UseQueryResult } from '@tanstack/react-query';
import type { ReactElement } from 'react';
import { StyleSheet } from 'react-native';
import { type AppTheme, QueryList, useThemedStyles } from '../ui';

interface Props<Item> {
  query: UseQueryResult<readonly Item[]>;
  keyOf(item: Item): string;
  renderItem(item: Item): ReactElement;
  empty: ReactElement;
}

/** Cards on grey, one for each item of a query. */
export function CardList<Item>(props: Props<Item>) {
  const { list } = useCardStyles();
  return <QueryList {...props} failure={{ otherwise: '请稍后重试' }} contentStyle={list} />;
}

export const useCardStyles = () => useThemedStyles(createStyles);

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    list: { padding: spacing.space4, gap: spacing.space4 },
    card: {
      gap: spacing.space2,
      padding: spacing.space4,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
    pressed: { backgroundColor: colors.background.selected },
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.space3 },
    fill: { flex: 1 },
  });
