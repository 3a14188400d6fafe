import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import { asNumber } from '../../core/read';
import {
  AppText,
  type AppTheme,
  BackButton,
  Button,
  GroupedScreen,
  QueryView,
  ScreenHeader,
  useAction,
  useThemedStyles,
} from '../../ui';
import { CloudNodeIcon } from '../browse/CloudNodeIcon';
import { cardStyles } from '../cardStyles';
import { FailureLine } from '../FailureLine';
import { useCloudQuery } from '../queries';
import { downloadAndOpenCloudFile } from './transfer';

export function CloudFilePreviewScreen({ nodeId, ...known }: ScreenProps<'CloudFilePreview'>) {
  const cards = useThemedStyles(cardStyles);
  const styles = useThemedStyles(createStyles);
  const preview = useCloudQuery(['file', nodeId], api => api.getFilePreview(nodeId));
  const name = preview.data?.fileName ?? known.name ?? '';
  const mimeType = preview.data?.mimeType ?? known.mimeType;
  const [error, setError] = useState('');
  const download = useAction(
    () => {
      setError('');
      return downloadAndOpenCloudFile({ name, mimeType }, preview.data?.downloadUrl);
    },
    { failure: '下载失败', onFailure: setError },
  );

  return (
    <GroupedScreen safeArea={false}>
      <ScreenHeader title={name} left={<BackButton />} />
      <QueryView query={preview}>
        {({ fileSize }) => (
          <View style={[cards.card, styles.card]}>
            <View style={styles.facts}>
              <CloudNodeIcon type="FILE" name={name} mimeType={mimeType} size={72} />
              <AppText variant="headline" style={styles.name}>
                {name}
              </AppText>
              <AppText variant="subhead" tone="tertiary">{`类型：${mimeType ?? '未知'}`}</AppText>
              {fileSize && (
                <AppText variant="subhead" tone="tertiary">{`大小：${sizeText(fileSize)}`}</AppText>
              )}
            </View>
            <Button
              title={download.isBusy ? '下载中...' : '下载并打开'}
              size="large"
              loading={download.isBusy}
              onPress={() => download.run()}
            />
            <FailureLine text={error} />
          </View>
        )}
      </QueryView>
    </GroupedScreen>
  );
}

function sizeText(size: string): string {
  const bytes = asNumber(size);
  if (bytes === undefined) return size;
  if (bytes < 1024) return `${bytes} B`;
  const kilobytes = bytes / 1024;
  return kilobytes < 1024 ? `${kilobytes.toFixed(1)} KB` : `${(kilobytes / 1024).toFixed(1)} MB`;
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    card: { margin: spacing.space4 },
    facts: { alignItems: 'center', gap: spacing.space1, paddingVertical: spacing.space4 },
    name: { alignSelf: 'stretch', marginVertical: spacing.space2, textAlign: 'center' },
  });
