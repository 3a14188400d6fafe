import { useEffect, useImperativeHandle, useRef, useState } from 'react';
import { Platform, View } from 'react-native';
import { WebView as NativeWebView } from 'react-native-webview';
import { openUrl } from '../sharing/openUrl';
import type { WebViewProps } from './webView.types';

const DOCUMENT_VIEWER = {
  userAgent:
    'Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/120.0.0.0 Safari/537.36',
  allowsInlineMediaPlayback: true,
  mediaPlaybackRequiresUserAction: false,
  mixedContentMode: 'always',
  androidLayerType: 'software',
  cacheEnabled: true,
} as const;

/** What the page posts when a video begins or ceases to fill the screen. */
const FULL_SCREEN = 'vey-full-screen';

const fullScreenScript = `document.onfullscreenchange = () =>
  ReactNativeWebView.postMessage('${FULL_SCREEN}' + (document.fullscreenElement ? ' on' : ''));
true;`;

/** On an iPhone a video fills the screen by itself, and the page hears nothing of it. */
const endFullScreenScript = `if (document.fullscreenElement) document.exitFullscreen();
for (const video of document.querySelectorAll('video'))
  if (video.webkitPresentationMode === 'fullscreen') video.webkitSetPresentationMode('inline');
true;`;

/** Milliseconds that a page may take to say that it is there, once all of it has come. */
const PATIENCE = 1000;

export function WebView({
  ref,
  url,
  headers,
  script = '',
  mayLocate = false,
  isDocumentViewer,
  onRequest = staysInView,
  onLoad,
  onError,
  onNavigate,
  onMessage,
}: WebViewProps) {
  const view = useRef<NativeWebView<unknown>>(null);
  const [life, setLife] = useState(0);
  const state = useRef<'loading' | 'settled' | 'dead'>('loading');
  const isFullScreen = useRef(false);
  const patience = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(patience.current), []);

  useImperativeHandle(ref, () => ({
    goBack: () => view.current?.goBack(),
    leaveFullScreen() {
      const wasFullScreen = isFullScreen.current;
      isFullScreen.current = false;
      view.current?.injectJavaScript(endFullScreenScript);
      return wasFullScreen;
    },
    reload() {
      // A view whose process has ended takes no more orders.
      if (state.current === 'dead') setLife(count => count + 1);
      else view.current?.reload();
      state.current = 'loading';
    },
  }));
  const hear = (message: string) => {
    if (message.startsWith(FULL_SCREEN)) isFullScreen.current = message !== FULL_SCREEN;
    else onMessage?.(message);
  };
  const settle = (tell: () => void) => {
    state.current = 'settled';
    tell();
  };
  const die = () => {
    state.current = 'dead';
    onError();
  };
  /** A link to a file or to another app brings no page, and no word of it. Android downloads the file. */
  const settleWithoutPage = () => {
    if (state.current === 'loading') settle(Platform.OS === 'android' ? onLoad : onError);
  };

  return (
    <NativeWebView<unknown>
      key={life}
      ref={view}
      source={{ uri: url, headers }}
      injectedJavaScriptBeforeContentLoaded={script}
      injectedJavaScript={script + fullScreenScript}
      cacheEnabled={false}
      {...(isDocumentViewer && DOCUMENT_VIEWER)}
      automaticallyAdjustContentInsets={false}
      allowsFullscreenVideo
      geolocationEnabled={mayLocate}
      // Android says them; its library knows English only.
      downloadingMessage="正在下载"
      lackPermissionToDownloadMessage="没有存储权限，无法下载"
      // What asks for a window of its own shows here.
      setSupportMultipleWindows={false}
      originWhitelist={['*']}
      onShouldStartLoadWithRequest={request => onRequest(request.url)}
      renderLoading={() => <View />}
      renderError={() => <View />}
      onLoad={() => settle(onLoad)}
      onError={() => settle(onError)}
      onLoadProgress={({ nativeEvent: { progress } }) => {
        clearTimeout(patience.current);
        if (progress === 1) patience.current = setTimeout(settleWithoutPage, PATIENCE);
      }}
      onNavigationStateChange={onNavigate}
      onMessage={event => hear(event.nativeEvent.data)}
      onRenderProcessGone={die}
      onContentProcessDidTerminate={die}
    />
  );
}

/**
 * Other apps' addresses go to the system. The library would first ask whether there is such an app,
 * and a phone tells only of those that were named when this one was built.
 */
function staysInView(url: string): boolean {
  const isPage = /^(https?|about|blob|data):/i.test(url);
  if (!isPage) openUrl(url).catch(() => {});
  return isPage;
}
