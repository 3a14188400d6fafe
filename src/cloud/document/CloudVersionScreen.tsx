import { StyleSheet, View } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import { onDeviceClock } from '../../core/time/beijingTime';
import { showAlert } from '../../platform/dialogs/alert';
import {
  AppText,
  type AppTheme,
  Button,
  Empty,
  GroupedScreen,
  QueryList,
  useAction,
  useThemedStyles,
} from '../../ui';
import { cardStyles } from '../cardStyles';
import { changeCloud, useCloudQuery } from '../queries';
import type { CloudVersionRecord } from '../records';

export function CloudVersionScreen({ nodeId }: ScreenProps<'CloudVersion'>) {
  const cards = useThemedStyles(cardStyles);
  const versions = useCloudQuery(['versions', nodeId], api => api.getVersions(nodeId));
  return (
    <GroupedScreen safeArea={false}>
      <QueryList
        query={versions}
        keyOf={version => version.id}
        renderItem={version => <VersionCard nodeId={nodeId} version={version} />}
        empty={<Empty title="暂无历史版本" />}
        contentStyle={cards.column}
      />
    </GroupedScreen>
  );
}

function VersionCard({ nodeId, version }: { nodeId: string; version: CloudVersionRecord }) {
  const cards = useThemedStyles(cardStyles);
  const styles = useThemedStyles(createStyles);
  const name = version.versionName ?? `版本 ${version.versionNo}`;
  const restore = useAction(() => changeCloud(api => api.restoreVersion(nodeId, version.id)), {
    failureTitle: '恢复失败',
    failure: '请稍后重试',
    onDone: () => showAlert('恢复成功', `文档已恢复到“${name}”`),
  });

  return (
    <View role="group" accessibilityLabel={name} style={cards.card}>
      <View>
        <View style={styles.heading}>
          <AppText variant="headline" numberOfLines={1} style={styles.name}>
            {name}
          </AppText>
          <AppText variant="caption" tone="tertiary">
            {version.versionType === 'MANUAL' ? '手动' : '自动'}
          </AppText>
        </View>
        <AppText variant="caption" tone="tertiary">
          {[`Revision #${version.revision}`, onDeviceClock(version.createdAt)]
            .filter(Boolean)
            .join(' · ')}
        </AppText>
      </View>
      <AppText variant="subhead" tone="secondary" numberOfLines={3}>
        {version.plainText ?? '此版本暂无纯文本摘要'}
      </AppText>
      <Button
        title={restore.isBusy ? '恢复中...' : '恢复到此版本'}
        type="secondary"
        loading={restore.isBusy}
        onPress={() => restore.run()}
      />
    </View>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    heading: { flexDirection: 'row', alignItems: 'center', marginBottom: spacing.space1 },
    name: { flex: 1 },
  });
