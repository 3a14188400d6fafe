import { Pressable, StyleSheet, View } from 'react-native';
import { useToday } from '../../core/device/today';
import { buildMonthGrid, dayOf, type Month, WEEKDAY_NAMES } from '../../core/time/calendar';
import { chosen, subheading } from '../accessibility';
import { Button } from '../controls/Button';
import { IconButton } from '../controls/IconButton';
import { AppText } from '../text/AppText';
import { type AppTheme, useThemedStyles } from '../theme/theme';

interface MonthBarProps extends Month {
  onPrevMonth(): void;
  onNextMonth(): void;
  onToday(): void;
}

interface MonthCalendarProps extends MonthBarProps {
  selectedDate: string;
  /** They get a dot. */
  markedDates: ReadonlySet<string>;
  onSelectDate(dateKey: string): void;
}

export function MonthCalendar({
  selectedDate,
  markedDates,
  onSelectDate,
  ...bar
}: MonthCalendarProps) {
  const styles = useThemedStyles(createStyles);
  const today = useToday();
  const cells = buildMonthGrid(bar.year, bar.month);

  const drawDay = (date: string) => {
    const isToday = date === today;
    const isSelected = date === selectedDate;
    const marks = [isToday && '今天', markedDates.has(date) && '有日程'].filter(Boolean);
    return (
      <Pressable
        key={date}
        accessibilityRole="button"
        accessibilityLabel={date}
        accessibilityValue={marks.length > 0 ? { text: marks.join('，') } : undefined}
        {...chosen(isSelected)}
        onPress={() => onSelectDate(date)}
        style={styles.day}
      >
        <View style={[styles.mark, isSelected && styles.selected, isToday && styles.today]}>
          <AppText
            maxFontSizeMultiplier={1.4}
            style={[isSelected && styles.selectedNumber, isToday && styles.todayNumber]}
          >
            {dayOf(date)}
          </AppText>
        </View>
        {markedDates.has(date) && <View testID={`dot-${date}`} style={styles.dot} />}
      </Pressable>
    );
  };

  return (
    <View>
      <MonthBar {...bar} />
      <View style={styles.grid}>
        {WEEKDAY_NAMES.map(name => (
          <AppText key={name} variant="footnote" tone="tertiary" style={styles.weekday}>
            {name}
          </AppText>
        ))}
        {cells.map((date, place) =>
          // biome-ignore lint/suspicious/noArrayIndexKey: an empty cell has nothing but its place
          date ? drawDay(date) : <View key={place} style={styles.day} />,
        )}
      </View>
    </View>
  );
}

/** The month's name between its arrows. */
export function MonthBar({ year, month, onPrevMonth, onNextMonth, onToday }: MonthBarProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.bar}>
      <IconButton icon="chevron-left" accessibilityLabel="上个月" onPress={onPrevMonth} />
      <AppText variant="headline" {...subheading} style={styles.month}>
        {`${year}年${month}月`}
      </AppText>
      <IconButton icon="chevron-right" accessibilityLabel="下个月" onPress={onNextMonth} />
      <Button
        type="secondary"
        size="small"
        title="今天"
        accessibilityLabel="回到今天"
        containerStyle={styles.toToday}
        onPress={onToday}
      />
    </View>
  );
}

/** A hair less than a seventh: rounding must not push Saturday into the next row. */
const CELL_WIDTH = '14.28%';

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    bar: { flexDirection: 'row', alignItems: 'center', padding: spacing.space2 },
    // The arrow after it stays under the finger from month to month.
    month: { minWidth: 104, textAlign: 'center' },
    toToday: { marginLeft: 'auto', marginRight: spacing.space2 },
    grid: { flexDirection: 'row', flexWrap: 'wrap', paddingHorizontal: spacing.space2 },
    weekday: { width: CELL_WIDTH, paddingBottom: spacing.space2, textAlign: 'center' },
    day: { width: CELL_WIDTH, height: 48, alignItems: 'center', gap: 2, outlineOffset: -2 },
    mark: {
      width: 36,
      height: 36,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radii.full,
    },
    selected: { backgroundColor: colors.background.accentSoft },
    selectedNumber: { color: colors.action.accentPressed },
    today: { backgroundColor: colors.action.accent },
    todayNumber: { color: colors.text.inverse, fontWeight: '700' },
    dot: { width: 5, height: 5, borderRadius: radii.full, backgroundColor: colors.action.accent },
  });
