/** A document as the preview server shows it. */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import { WebView } from '../../platform/pages/webView';
import type { WebViewHandle } from '../../platform/pages/webView.types';
import { shareText } from '../../platform/sharing/share';
import { FileCacheType } from '../../storage';
import { useFileCache } from '../../storage/fileCache/useFileCache';
import {
  type AppTheme,
  Button,
  choose,
  IconButton,
  LoadingState,
  NetworkError,
  Screen,
  ScreenHeader,
  showToast,
  useAction,
  useThemedStyles,
  withNotice,
} from '../../ui';
import { copyWithToast } from '../../ui/overlays/copyWithToast';
import { webViewHistoryScript } from '../browser/history';
import { openOutside } from '../browser/openOutside';
import { useWebViewBack } from '../browser/useWebViewBack';
import { openFile } from '../views/openFile';

export function FilePreviewScreen({ previewUrl, fileName, fileUrl }: ScreenProps<'FilePreview'>) {
  const styles = useThemedStyles(createStyles);
  const title = fileName ?? '文件预览';
  const webView = useRef<WebViewHandle>(null);
  const { canGoBack, goBack, onMessage, onNavigationStateChange } = useWebViewBack(webView);
  const [state, setState] = useState<'loading' | 'shown' | 'failed'>('loading');
  const file = useFileCache(fileUrl, FileCacheType.FILE, false, fileName);
  const saving = useAction(
    async () => {
      // Through the cache: the system would save it under the end of its address, which is no name.
      const path = await withNotice(file.download(), '正在下载…');
      await openFile(path, undefined, fileName);
    },
    { failureTitle: '下载失败', failure: '文件下载失败，请稍后重试' },
  );

  /**
   * No link in somebody's document opens another app. What can't be shown has one to the file itself,
   * with which an iPhone's view would do nothing.
   */
  const goTo = (url: string) => {
    if (!fileUrl || new URL(url).pathname !== new URL(fileUrl).pathname) return true;
    void saving.run();
    return false;
  };
  // After a failure there is no view: a new one begins at the start.
  const reload = () => {
    setState('loading');
    webView.current?.reload();
  };
  const share = () => shareLink(title, previewUrl);
  const offerMore = async () => {
    const run = await choose('更多操作', [
      { label: '分享', icon: 'share-variant-outline', value: share },
      {
        label: '下载文件',
        icon: 'download-outline',
        value: () => (fileUrl ? saving.run() : openOutside(previewUrl)),
      },
      { label: '在浏览器打开', icon: 'open-in-new', value: () => openOutside(previewUrl) },
    ]);
    run?.();
  };

  return (
    <Screen safeArea={false}>
      <ScreenHeader
        title={title}
        left={
          <IconButton
            icon={canGoBack ? 'arrow-left' : 'close'}
            accessibilityLabel={canGoBack ? '返回上一页' : '关闭预览'}
            onPress={goBack}
          />
        }
        right={
          <>
            <IconButton icon="refresh" size={24} accessibilityLabel="刷新预览" onPress={reload} />
            <IconButton
              icon="share-variant-outline"
              size={22}
              accessibilityLabel="分享预览"
              onPress={share}
            />
            <IconButton icon="dots-horizontal" accessibilityLabel="更多操作" onPress={offerMore} />
          </>
        }
      />
      <View style={styles.page}>
        {state === 'failed' ? (
          <View style={styles.failure}>
            <NetworkError
              title="预览加载失败"
              description="无法加载文件预览，请检查网络连接后重试"
              onButtonPress={reload}
              style={styles.reason}
            />
            {file.isCached && (
              <Button type="ghost" title="打开已下载的文件" onPress={() => saving.run()} />
            )}
          </View>
        ) : (
          <WebView
            ref={webView}
            url={previewUrl}
            script={webViewHistoryScript}
            isDocumentViewer
            onRequest={goTo}
            onLoad={() => setState('shown')}
            onError={() => {
              setState('failed');
              onNavigationStateChange({ url: '', canGoBack: false });
            }}
            // A browser can't tell whether its frame has a step behind it.
            onNavigate={step =>
              onNavigationStateChange({
                ...step,
                canGoBack: step.canGoBack && step.url !== previewUrl,
              })
            }
            onMessage={onMessage}
          />
        )}
        {state === 'loading' && (
          <View style={styles.cover}>
            <LoadingState size="large" text="加载预览中..." style={styles.loading} />
          </View>
        )}
      </View>
    </Screen>
  );
}

async function shareLink(title: string, message: string): Promise<void> {
  try {
    if (!(await shareText({ title, message }))) await copyWithToast(message, '链接已复制');
  } catch {
    showToast('分享失败');
  }
}

const createStyles = ({ colors }: AppTheme) =>
  StyleSheet.create({
    page: { flex: 1 },
    failure: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    reason: { flexGrow: 0 },
    cover: { ...StyleSheet.absoluteFill, backgroundColor: colors.background.canvas },
    loading: { flex: 1, flexDirection: 'column' },
  });
