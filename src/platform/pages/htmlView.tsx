import { useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { WebView } from 'react-native-webview';
import type { HtmlViewProps } from './htmlView.types';

const NOWHERE = 'about:blank';

export function HtmlView({ ref, title, html, onMessage, onLink }: HtmlViewProps) {
  const view = useRef<WebView<unknown>>(null);
  const [life, setLife] = useState(0);
  const beginAnew = () => setLife(count => count + 1);
  useImperativeHandle(ref, () => ({ post: text => view.current?.postMessage(text) }), []);

  return (
    <WebView<unknown>
      key={life}
      ref={view}
      accessibilityLabel={title}
      source={{ html, baseUrl: NOWHERE }}
      javaScriptEnabled={onMessage !== undefined}
      onMessage={onMessage && (event => onMessage(event.nativeEvent.data))}
      // The library hands what is not on this list to other apps, unasked.
      originWhitelist={['*']}
      onShouldStartLoadWithRequest={({ url }) => {
        if (url !== NOWHERE) onLink?.(url);
        return url === NOWHERE;
      }}
      setSupportMultipleWindows={false}
      keyboardDisplayRequiresUserAction={false}
      automaticallyAdjustContentInsets={false}
      onRenderProcessGone={beginAnew}
      onContentProcessDidTerminate={beginAnew}
      style={styles.page}
    />
  );
}

const styles = StyleSheet.create({ page: { backgroundColor: 'transparent' } });
