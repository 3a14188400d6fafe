import { StyleSheet, View } from 'react-native';
import { AppText, Divider, SettingsSection, SwitchRow } from '../../ui';
import { spacing } from '../../ui/theme/theme';
import type { MigrationOverview } from '../reports';
import { megabytes } from './words';

/** Files need this many times their size. */
const ROOM = 1.2;

interface Props {
  overview: MigrationOverview;
  includeFiles: boolean;
  /** Missing once the answer is given. */
  onIncludeFiles?(value: boolean): void;
}

export function ImportOverview({ overview, includeFiles, onIncludeFiles }: Props) {
  const { sessionCount, messageCount, fileTotalSize, freeSpace } = overview;
  const isShort = fileTotalSize > 0 && freeSpace < fileTotalSize * ROOM;
  return (
    <SettingsSection>
      <View style={styles.figures}>
        <AppText variant="headline">即将导入以下数据：</AppText>
        <AppText variant="callout" tone="secondary">{`会话数: ${sessionCount}`}</AppText>
        <AppText variant="callout" tone="secondary">{`消息数: ${messageCount}`}</AppText>
        <AppText
          variant="callout"
          tone="secondary"
        >{`文件总大小: ${megabytes(fileTotalSize)}`}</AppText>
        <AppText variant="callout" tone="secondary">{`可用空间: ${megabytes(freeSpace)}`}</AppText>
        {isShort && (
          <AppText role="alert" variant="footnote" tone="danger">
            {`可用空间不足（需要 ${megabytes(fileTotalSize * ROOM)}），导入文件可能失败`}
          </AppText>
        )}
      </View>
      <Divider />
      <SwitchRow
        label="包含文件"
        description={isShort && includeFiles ? '磁盘空间不足，建议关闭"包含文件"开关' : undefined}
        value={includeFiles}
        // Short of space it can still be turned off, as the hint advises.
        disabled={!onIncludeFiles || (isShort && !includeFiles)}
        onValueChange={value => onIncludeFiles?.(value)}
      />
    </SettingsSection>
  );
}

const styles = StyleSheet.create({ figures: { gap: spacing.space2, padding: spacing.space4 } });
