import { ActivityIndicator, StyleSheet } from 'react-native';
import { IconButton, showToast, useAction, useAppTheme } from '../../ui';
import type { CloudPlace } from '../cloudDocumentApi';
import type { CloudUploadFile } from './limits';
import { uploadCloudFiles } from './transfer';

interface Props {
  pick(): Promise<CloudUploadFile[]>;
  target(): CloudPlace | Promise<CloudPlace>;
}

export function UploadButton({ pick, target }: Props) {
  const { colors } = useAppTheme();
  const upload = useAction(
    async (picked: CloudUploadFile[]) => {
      await uploadCloudFiles(picked, await target());
      // Also to somebody who has gone on to another screen.
      showToast('上传成功');
    },
    { failureTitle: '错误', failure: '上传失败，请检查网络后重试' },
  );

  if (upload.isBusy) {
    return (
      <ActivityIndicator
        accessibilityLabel="正在上传"
        color={colors.icon.secondary}
        style={styles.place}
      />
    );
  }
  return (
    <IconButton
      icon="tray-arrow-up"
      size={24}
      accessibilityLabel="上传文件"
      onPress={async () => {
        const picked = await pick();
        if (picked.length > 0) await upload.run(picked);
      }}
    />
  );
}

const styles = StyleSheet.create({ place: { width: 44, height: 44 } });
