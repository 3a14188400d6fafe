import { ActivityIndicator } from 'react-native';
import { AppText, useAppTheme } from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { Card, centred } from './Card';
import type { Migration } from './useMigration';
import { adviceFor, lossesOf } from './words';

/** How far the attempt is, or how it has ended. */
export function Status({ migration }: { migration: Migration }) {
  const { role, phase, progress, stats, error } = migration;
  const { colors } = useAppTheme();
  if (error) {
    return (
      <Card>
        <Icon name="alert-circle-outline" size={48} color={colors.text.danger} />
        <AppText role="alert" variant="bodyMedium" style={centred}>
          {adviceFor(error)}
        </AppText>
        <AppText variant="footnote" tone="tertiary" style={centred}>
          {error.message}
        </AppText>
      </Card>
    );
  }
  if (stats) {
    return (
      <Card>
        <Icon name="check-circle" size={48} color={colors.action.accent} />
        <AppText role="status" variant="headline">
          {role === 'source' ? '传输完成!' : '传输完成'}
        </AppText>
        <AppText variant="callout" tone="secondary">{`新消息: ${stats.newMessages}`}</AppText>
        {lossesOf(stats).map(loss => (
          <AppText key={loss} variant="footnote" tone="danger" style={centred}>
            {loss}
          </AppText>
        ))}
      </Card>
    );
  }
  const isMoving = phase === 'transferring' && progress;
  if (!isMoving && !(role === 'target' && phase === 'connecting')) return null;
  return (
    <Card>
      <ActivityIndicator size="large" color={colors.icon.secondary} />
      <AppText variant="callout" tone="secondary">
        {isMoving
          ? `${progress.completedSessions} / ${progress.totalSessions} 会话`
          : '正在连接...'}
      </AppText>
    </Card>
  );
}
