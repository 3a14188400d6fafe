import { useQuery } from '@tanstack/react-query';
import { useRefetchOnFocus } from '../../core/query/useRefetchOnFocus';
import { LoadFailure, LoadingSpinner, SettingsSection, useAppTheme } from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { formatClockDetailTime } from '../clockTimes';
import { NoRecords } from '../NoRecords';
import { RecordRow } from '../RecordRow';
import { type ClockRecord, ClockTypeEnum, isNormal } from '../records';
import { dayQuery } from './queries';

const METHODS: Record<number, string> = { 2: 'WiFi', 4: '考勤机', 8: '快捷打卡' };

export function DayRecords({ date }: { date: string }) {
  const query = useQuery(dayQuery(date));
  const { data: records, isFetching, refetch } = query;
  useRefetchOnFocus(query);
  return (
    <SettingsSection title={`${date} 打卡明细`}>
      {records?.map(record => (
        <Row key={record.id} record={record} />
      ))}
      {records?.length === 0 && <NoRecords />}
      {!records && isFetching && <LoadingSpinner style={{ minHeight: 108 }} />}
      {!records && !isFetching && <LoadFailure onRetry={() => void refetch()} />}
    </SettingsSection>
  );
}

function Row({ record }: { record: ClockRecord }) {
  const { colors } = useAppTheme();
  const { clockType, clockTime, clockMethod = 0, clockResult, isAuto = 0 } = record;
  const isCheckIn = clockType === ClockTypeEnum.CHECK_IN;
  const method = (METHODS[clockMethod] ?? 'GPS') + (isAuto > 0 ? ' (自动)' : '');
  return (
    <RecordRow
      record={record}
      time={formatClockDetailTime(clockTime)}
      how={`${isCheckIn ? '上班' : '下班'} · ${method}`}
      mark={
        <Icon
          name={isCheckIn ? 'white-balance-sunny' : 'weather-night'}
          color={colors.action.accent}
        />
      }
      resultColor={isNormal(clockResult) ? colors.status.success : colors.status.warning}
    />
  );
}
