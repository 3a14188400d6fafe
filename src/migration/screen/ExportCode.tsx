import { AppText } from '../../ui';
import { QrCode } from '../../ui/QrCode';
import { Card, centred } from './Card';
import type { Migration } from './useMigration';

export function ExportCode({ code, migration }: { code: string; migration: Migration }) {
  return (
    <Card>
      <AppText variant="headline" style={centred}>
        请用另一台设备扫描二维码
      </AppText>
      <QrCode value={code} />
      <AppText variant="callout" tone="secondary" style={centred}>
        {lineOf(migration)}
      </AppText>
      <AppText variant="footnote" tone="tertiary" style={centred}>
        二维码两分钟内有效，只能使用一次
      </AppText>
    </Card>
  );
}

function lineOf({ phase, progress }: Migration): string {
  if (phase === 'complete') return '传输完成!';
  if (!progress) return '等待连接...';
  const { currentSession, completedSessions, totalSessions } = progress;
  if (currentSession === undefined) return '已连接，请在另一台设备上确认';
  return `传输中: ${currentSession} (${completedSessions}/${totalSessions})`;
}
