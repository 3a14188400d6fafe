/** A document that came as a file, read-only. */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { logWarn } from '../../core/log';
import type { ScreenProps } from '../../core/navigation/routes';
import { files } from '../../platform/storage/files';
import { FileCacheType, fileCacheDAO } from '../../storage';
import { fileCacheManager } from '../../storage/fileCache/fileCacheManager';
import { BackButton, Screen, ScreenHeader } from '../../ui';
import { readDocumentFile, titleOfDocumentFile } from '../document/documentFile';
import { NotOpenYet } from '../document/NotOpenYet';
import type { UmoDocument } from '../document/umo';
import { CloudEditorWebView } from '../editor/CloudEditorWebView';

type Props = ScreenProps<'VeyDocumentPreview'>;

const UNREADABLE = '文档打开失败';

export function VeyDocumentPreviewScreen({ fileUrl, fileName }: Props) {
  const [attempt, setAttempt] = useState(0);
  return (
    <Screen safeArea={false}>
      <ScreenHeader title={titleOfDocumentFile(fileName)} left={<BackButton />} />
      <Viewer
        key={`${attempt} ${fileUrl}`}
        fileUrl={fileUrl}
        fileName={fileName}
        onRetry={() => setAttempt(attempt + 1)}
      />
    </Screen>
  );
}

function Viewer({ fileUrl, fileName, onRetry }: Props & { onRetry(): void }) {
  const [content, setContent] = useState<UmoDocument>();
  const [failure, setFailure] = useState<string>();
  const [isShown, setIsShown] = useState(false);

  useEffect(() => {
    fileCacheManager
      .downloadFile(fileUrl, FileCacheType.FILE, fileName)
      .then(path => files.readText(path))
      .then(async text => {
        const document = readDocumentFile(text);
        if (document) return setContent(document);
        // It may be the page with which a hotel's Wi-Fi answers every address.
        await fileCacheDAO.markCacheExpired(fileUrl);
        setFailure(UNREADABLE);
      })
      .catch(error => {
        logWarn('[VeyDocumentPreview]', error);
        setFailure('文档下载失败，请检查网络设置');
      });
  }, [fileUrl, fileName]);

  return (
    <View style={styles.body}>
      {content && (
        <CloudEditorWebView
          editable={false}
          contentJson={content}
          onLoad={() => setIsShown(true)}
          onError={() => setFailure(UNREADABLE)}
        />
      )}
      {!isShown && (
        <View style={StyleSheet.absoluteFill}>
          <NotOpenYet failure={failure} onRetry={onRetry} />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({ body: { flex: 1 } });
