import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toDateKeyFromDate, WEEKDAY_NAMES } from '../../core/time/calendar';
import { AppText } from '../../ui';
import { formatClockDetailTime } from '../clockTimes';

export function LiveClock() {
  const [now, setNow] = useState(() => new Date());
  useEffect(() => {
    // On the full second, so that none is skipped.
    const timer = setTimeout(() => setNow(new Date()), 1000 - now.getMilliseconds());
    return () => clearTimeout(timer);
  }, [now]);
  const [year, month, day] = toDateKeyFromDate(now).split('-');
  return (
    <View style={styles.card}>
      <AppText role="timer" style={styles.time}>
        {formatClockDetailTime(now.getTime())}
      </AppText>
      <AppText variant="subhead" tone="secondary">
        {`${year}年${month}月${day}日 星期${WEEKDAY_NAMES[now.getDay()]}`}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: 4, paddingVertical: 20 },
  time: { fontSize: 44, lineHeight: 52, fontWeight: '600', fontVariant: ['tabular-nums'] },
});
