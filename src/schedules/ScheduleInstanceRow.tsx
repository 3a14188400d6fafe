import { Pressable, StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, Tag, useThemedStyles } from '../ui';
import { useDescription } from '../ui/accessibility';
import { useTextScale } from '../ui/text/useTextScale';
import { EVENT_WORDS, type EventType, type ScheduleEvent } from './schedule';
import { clockTextOn } from './times';

interface Props {
  event: ScheduleEvent;
  /** Where no heading says it. */
  day?: string;
  /** Under which of its days it stands; without one, its first. */
  date?: string;
  onPress(): void;
}

export function ScheduleInstanceRow({ event, day, date, onPress }: Props) {
  const styles = useThemedStyles(createStyles);
  const { title, location } = event;
  const time = clockTextOn(event, date);
  const described = useDescription(time, location);
  const scale = useTextScale();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={title}
      {...described.of}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View style={styles.time} {...described.text}>
        {!!day && <AppText variant="subhead">{day}</AppText>}
        <AppText variant="footnote" tone="secondary" style={styles.digits}>
          {time}
        </AppText>
      </View>
      <View style={styles.texts}>
        <AppText variant="bodyMedium" numberOfLines={Math.ceil(scale)}>
          {title}
        </AppText>
        {!!location && (
          <AppText variant="footnote" tone="tertiary" numberOfLines={1} {...described.more}>
            {location}
          </AppText>
        )}
      </View>
      <KindTag kind={event.eventType} />
    </Pressable>
  );
}

export const KindTag = ({ kind }: { kind: EventType }) => (
  <Tag text={EVENT_WORDS[kind]} tone={kind === 'meeting' ? 'accent' : 'quiet'} />
);

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      minHeight: 56,
      paddingHorizontal: spacing.space4,
      paddingVertical: spacing.space2,
      outlineOffset: -2,
    },
    pressed: { backgroundColor: colors.background.selected },
    // Larger text has the end below the beginning, and leaves the title its room.
    time: { minWidth: 92, maxWidth: '35%' },
    digits: { fontVariant: ['tabular-nums'] },
    texts: { flex: 1 },
  });
