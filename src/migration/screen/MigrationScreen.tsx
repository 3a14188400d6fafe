import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { requirePermission } from '../../core/device/permissions';
import { CodeScanner } from '../../media/scan/CodeScanner';
import { readCodeFromAlbum } from '../../media/scan/readCode';
import { hasBackCamera } from '../../platform/recognition/codeReader';
import {
  ActionBar,
  AppText,
  Button,
  GroupedScreen,
  ListRow,
  RowSection,
  showToast,
  useAppTheme,
  useDismiss,
} from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { spacing } from '../../ui/theme/theme';
import { centred } from './Card';
import { ExportCode } from './ExportCode';
import { ImportOverview } from './ImportOverview';
import { Status } from './Status';
import { type Migration, useMigration } from './useMigration';

export function MigrationScreen() {
  const migration = useMigration();
  const { role, phase, qrContent, overview, error } = migration;
  const [isScanning, setIsScanning] = useState(false);
  useDismiss(isScanning, () => setIsScanning(false));

  const isUnderWay = !error && phase !== 'complete';

  async function scan(): Promise<void> {
    const mayScan =
      !hasBackCamera ||
      (await requirePermission(['CAMERA'], { title: '无法扫描二维码', ability: '相机' }));
    setIsScanning(mayScan);
  }

  const take = (text: string | null) => {
    if (!text) return;
    setIsScanning(false);
    migration.startAsTarget(text);
  };

  if (isScanning) {
    return (
      <CodeScanner
        onCode={take}
        onUnavailable={() => {
          // A picture of the code does as well.
          if (!hasBackCamera) return;
          setIsScanning(false);
          showToast('相机不可用或未获授权');
        }}
      >
        <View style={styles.belowFrame}>
          <Button
            title="取消"
            type={hasBackCamera ? 'secondary' : 'primary'}
            size={hasBackCamera ? 'large' : 'medium'}
            onPress={() => setIsScanning(false)}
          />
          {!hasBackCamera && (
            <Button
              title="选择二维码截图"
              type="secondary"
              onPress={async () => take(await readCodeFromAlbum())}
            />
          )}
        </View>
      </CodeScanner>
    );
  }

  return (
    <GroupedScreen safeArea={false}>
      <ScrollView contentContainerStyle={styles.column}>
        {!role && <ModeChoice onExport={migration.startAsSource} onImport={scan} />}
        {isUnderWay && qrContent && <ExportCode code={qrContent} migration={migration} />}
        {isUnderWay && overview && (
          <ImportOverview
            overview={overview}
            includeFiles={migration.includeFiles}
            onIncludeFiles={phase === 'overview' ? migration.setIncludeFiles : undefined}
          />
        )}
        <Status migration={migration} />
      </ScrollView>
      <Actions migration={migration} />
    </GroupedScreen>
  );
}

function ModeChoice({ onExport, onImport }: Record<'onExport' | 'onImport', () => void>) {
  const { colors } = useAppTheme();
  return (
    <>
      <RowSection leadingWidth={24}>
        <ListRow
          title="导出到其他设备"
          subtitle="将聊天记录导出到另一台设备"
          leading={<Icon name="qrcode" size={24} color={colors.icon.secondary} />}
          onPress={onExport}
        />
        <ListRow
          title="从其他设备导入"
          subtitle="从另一台设备导入聊天记录"
          leading={<Icon name="qrcode-scan" size={24} color={colors.icon.secondary} />}
          onPress={onImport}
        />
      </RowSection>
      <AppText variant="footnote" tone="tertiary" style={centred}>
        两台设备需登录同一账号，并连接同一网络
      </AppText>
    </>
  );
}

function Actions({ migration }: { migration: Migration }) {
  const { role, phase, error, cancel, confirmImport } = migration;
  if (!role || phase === 'complete') return null;
  return (
    <ActionBar>
      {error ? (
        <Button title="重试" size="large" onPress={cancel} />
      ) : (
        <Button title="取消传输" type="secondary" size="large" onPress={cancel} />
      )}
      {role === 'target' && (phase === 'overview' || phase === 'transferring') && (
        <Button
          title="开始导入"
          size="large"
          loading={phase === 'transferring'}
          onPress={confirmImport}
        />
      )}
    </ActionBar>
  );
}

const styles = StyleSheet.create({
  column: { gap: spacing.space4, padding: spacing.space4 },
  // Side by side: in a low window the frame's hint has its place right above.
  belowFrame: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'flex-end',
    justifyContent: 'center',
    gap: spacing.space2,
    paddingBottom: 50,
  },
});
