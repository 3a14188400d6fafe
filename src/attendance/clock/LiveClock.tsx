import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { WEEKDAY_NAMES } from '../../core/time/calendar';
import { MINUTE } from '../../core/time/durations';
import { toWallTime } from '../../core/time/timeZones';
import { AppText } from '../../ui';

/** The company's clock, by which the records are written. */
export function LiveClock({ zone }: { zone?: string }) {
  const [now, setNow] = useState(() => new Date());
  useEffect(() => {
    // On the full second, so that none is skipped.
    const timer = setTimeout(() => setNow(new Date()), 1000 - now.getMilliseconds());
    return () => clearTimeout(timer);
  }, [now]);
  const here = now.getTime() - now.getTimezoneOffset() * MINUTE;
  const shown = new Date(zone ? toWallTime(now.getTime(), zone) : here);
  const [year, month, day, time] = shown.toISOString().split(/[-T.]/);
  return (
    <View style={styles.card}>
      {/* As large as the narrowest phones have room for. */}
      <AppText role="timer" maxFontSizeMultiplier={1.4} style={styles.time}>
        {time}
      </AppText>
      <AppText variant="subhead" tone="secondary">
        {`${year}年${month}月${day}日 星期${WEEKDAY_NAMES[shown.getUTCDay()]}`}
      </AppText>
      {shown.getTime() !== here && (
        <AppText variant="caption" tone="tertiary">
          {`考勤组时区：${zone}`}
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: 4, paddingVertical: 20 },
  time: { fontSize: 44, lineHeight: 52, fontWeight: '600', fontVariant: ['tabular-nums'] },
});
