import { Pressable, StyleSheet, View } from 'react-native';
import { buildMonthGrid, dayOf, type Month, WEEKDAY_NAMES } from '../../core/time/calendar';
import { AppText, type AppTheme, LoadingSpinner, useAppTheme, useThemedStyles } from '../../ui';
import { chosen } from '../../ui/accessibility';
import { Dot } from '../Dot';
import type { CalendarDay } from './calendarDays';
import { MARKS, markOf } from './dayMarks';

interface MonthGridProps extends Month {
  days: readonly CalendarDay[];
  isLoading: boolean;
  today: string;
  selected: string | undefined;
  onSelect(date: string): void;
}

const LEGEND = [MARKS.normal, MARKS.leave, MARKS.rest, MARKS.absent];

export function MonthGrid(props: MonthGridProps) {
  const { year, month, days, isLoading, today, selected, onSelect } = props;
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const byDate = new Map(days.map(day => [day.date, day]));

  const drawDay = (date: string) => {
    const mark = markOf(byDate.get(date), today);
    const look = date === today ? 'today' : date === selected ? 'selected' : undefined;
    return (
      <Pressable
        key={date}
        accessibilityRole="button"
        accessibilityLabel={`${date} ${mark?.label ?? ''}`.trim()}
        {...chosen(date === selected)}
        onPress={() => onSelect(date)}
        style={styles.day}
      >
        <View style={[styles.circle, look && styles[look]]}>
          <AppText maxFontSizeMultiplier={1.3} style={look && styles[`${look}Number`]}>
            {dayOf(date)}
          </AppText>
        </View>
        {mark && (
          <View style={styles.mark}>
            <Dot color={mark.color(colors)} size={4} />
            <AppText
              variant="tab"
              maxFontSizeMultiplier={1.3}
              style={{ color: mark.color(colors) }}
            >
              {mark.label}
            </AppText>
          </View>
        )}
      </Pressable>
    );
  };

  return (
    <>
      <View style={styles.grid}>
        {WEEKDAY_NAMES.map(name => (
          <AppText key={name} variant="footnote" tone="tertiary" style={styles.weekday}>
            {name}
          </AppText>
        ))}
        {buildMonthGrid(year, month).map((date, place) =>
          // biome-ignore lint/suspicious/noArrayIndexKey: an empty cell has nothing but its place
          date && !isLoading ? drawDay(date) : <View key={place} style={styles.day} />,
        )}
        {isLoading && <LoadingSpinner size="large" style={StyleSheet.absoluteFill} />}
      </View>
      <View style={styles.legend}>
        {LEGEND.map(({ label, color }) => (
          <View key={label} style={styles.legendEntry}>
            <Dot color={color(colors)} />
            <AppText variant="caption" tone="secondary">
              {label}
            </AppText>
          </View>
        ))}
      </View>
    </>
  );
}

/** A hair less than a seventh: rounding must not push Saturday into the next row. */
const CELL_WIDTH = '14.28%';

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    grid: { flexDirection: 'row', flexWrap: 'wrap', padding: spacing.space2 },
    weekday: { width: CELL_WIDTH, paddingVertical: spacing.space2, textAlign: 'center' },
    day: { width: CELL_WIDTH, minHeight: 54, alignItems: 'center', gap: 2, outlineOffset: -2 },
    circle: {
      width: 32,
      height: 32,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radii.full,
    },
    today: { backgroundColor: colors.action.accent },
    todayNumber: { color: colors.text.inverse, fontWeight: '700' },
    selected: { backgroundColor: colors.background.accentSoft },
    selectedNumber: { color: colors.action.accentPressed },
    mark: { flexDirection: 'row', alignItems: 'center', gap: 2, minHeight: 14 },
    legend: {
      flexDirection: 'row',
      justifyContent: 'center',
      gap: spacing.space5,
      paddingBottom: spacing.space3,
    },
    legendEntry: { flexDirection: 'row', alignItems: 'center', gap: spacing.space1 },
  });
