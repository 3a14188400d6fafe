import { useToday } from '../../core/device/today';
import { dayOf, isDateKey, monthOf } from '../../core/time/calendar';
import {
  type AppTheme,
  Divider,
  ListRow,
  LoadFailure,
  LoadingSpinner,
  SettingsSection,
  useAppTheme,
} from '../../ui';
import { formatClockDisplayTime } from '../clockTimes';
import { Dot } from '../Dot';
import { NoRecords } from '../NoRecords';
import { RecordRow } from '../RecordRow';
import { type ClockRecord, ClockResultEnum, getClockMethodLabel } from '../records';

const BY_ITSELF: Record<number, string> = { 1: ' (自动)', 2: ' (快捷)' };

interface Props {
  records: readonly ClockRecord[];
  /** The company's. */
  zone?: string;
  isLoading: boolean;
  /** Undefined until the server has answered. */
  hasFailed: boolean | undefined;
  onRetry(): void;
  onOpen(): void;
}

export function TodayRecords(props: Props) {
  const { colors } = useAppTheme();
  const today = useToday(props.zone);
  // A working day ends later than midnight.
  const date = props.records[0]?.clockDate;
  const isFormer = isDateKey(date) && date !== today;
  const day = isFormer ? `${monthOf(date).month}月${dayOf(date)}日` : '今日';
  return (
    <SettingsSection>
      <ListRow title={`${day}打卡记录`} onPress={props.onOpen} />
      <Divider />
      {props.hasFailed === undefined && <LoadingSpinner style={{ minHeight: 108 }} />}
      {props.records.length === 0 && props.hasFailed === false && <NoRecords />}
      {props.records.map(record => (
        <RecordRow
          key={record.id}
          record={record}
          time={formatClockDisplayTime(record.clockTime)}
          how={getClockMethodLabel(record.clockMethod) + (BY_ITSELF[record.isAuto ?? 0] ?? '')}
          mark={<Dot color={colors.action.accent} />}
          resultColor={getResultColor(record.clockResult, colors)}
        />
      ))}
      {props.hasFailed && <LoadFailure isLoading={props.isLoading} onRetry={props.onRetry} />}
    </SettingsSection>
  );
}

function getResultColor(result: number | undefined, colors: AppTheme['colors']): string {
  switch (result) {
    case ClockResultEnum.NORMAL:
      return colors.status.success;
    case ClockResultEnum.LATE:
      return colors.status.warning;
    case ClockResultEnum.EARLY_LEAVE:
      return colors.status.danger;
    case ClockResultEnum.REMOTE:
      return colors.action.accent;
    default:
      return colors.text.tertiary;
  }
}
