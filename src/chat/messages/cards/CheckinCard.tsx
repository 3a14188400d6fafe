import { StyleSheet, View } from 'react-native';
import type { CheckinCardExtra } from '../../../core/messages/cards';
import { AppText, type AppTheme, useThemedStyles } from '../../../ui';
import { CardPanel, CardTitle } from './CardPanel';

/** Far more than a day has; a sender could name any number. */
const MOST_ITEMS = 30;

export function CheckinCard({ card }: { card: CheckinCardExtra }) {
  const styles = useThemedStyles(createStyles);
  const { title, date, items, remark } = card;
  return (
    <CardPanel>
      <View style={styles.header}>
        <CardTitle>{title || '打卡通知'}</CardTitle>
        <AppText variant="caption" tone="tertiary" numberOfLines={1}>
          {date}
        </AppText>
      </View>
      {items.length > 0 && (
        <View style={styles.chips}>
          {items.slice(0, MOST_ITEMS).map(({ label, value }, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: an item is its place
            <View key={place} style={styles.chip}>
              <AppText variant="caption" tone="tertiary">
                {label}
              </AppText>
              <AppText variant="callout" style={styles.value}>
                {value}
              </AppText>
            </View>
          ))}
        </View>
      )}
      {remark !== '' && (
        <AppText variant="footnote" tone="tertiary">
          {remark}
        </AppText>
      )}
    </CardPanel>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    header: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: spacing.space2,
    },
    chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.space2 },
    chip: {
      flexGrow: 1,
      maxWidth: '100%',
      padding: spacing.space2,
      borderRadius: radii.md,
      backgroundColor: colors.background.grouped,
    },
    value: { fontWeight: '600' },
  });
