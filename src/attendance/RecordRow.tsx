import type { ReactNode } from 'react';
import { AppText, ListRow } from '../ui';
import { type ClockRecord, getClockResultLabel } from './records';

interface RecordRowProps {
  record: ClockRecord;
  time: string;
  how: string;
  mark: ReactNode;
  resultColor: string;
}

export function RecordRow({ record, time, how, mark, resultColor }: RecordRowProps) {
  return (
    <ListRow
      title={time}
      subtitle={how}
      leading={mark}
      trailing={
        <AppText variant="subhead" style={{ color: resultColor }}>
          {getClockResultLabel(record.clockResult)}
        </AppText>
      }
    />
  );
}
