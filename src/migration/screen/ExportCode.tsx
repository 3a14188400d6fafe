import { AppText } from '../../ui';
import { QrCode } from '../../ui/QrCode';
import type { MigrationProgress } from '../reports';
import { Card, centred } from './Card';
import type { Migration } from './useMigration';

export function ExportCode({ code, migration }: { code: string; migration: Migration }) {
  // It lets in one phone only.
  if (migration.progress) {
    return (
      <Card>
        <AppText variant="callout" tone="secondary" style={centred}>
          {lineOf(migration.progress)}
        </AppText>
      </Card>
    );
  }
  return (
    <Card>
      <AppText variant="headline" style={centred}>
        请用另一台设备扫描二维码
      </AppText>
      <QrCode value={code} />
      <AppText variant="callout" tone="secondary" style={centred}>
        等待连接...
      </AppText>
      <AppText variant="footnote" tone="tertiary" style={centred}>
        {'在另一台设备的“聊天记录迁移”中选择“从其他设备导入”\n二维码两分钟内有效，只能使用一次'}
      </AppText>
    </Card>
  );
}

function lineOf({ currentSession, completedSessions, totalSessions }: MigrationProgress): string {
  if (currentSession === undefined) return '已连接，请在另一台设备上确认';
  return `传输中: ${currentSession} (${completedSessions}/${totalSessions})`;
}
