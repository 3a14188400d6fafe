import { StyleSheet } from 'react-native';
import { WebView } from 'react-native-webview';
import type { EmptyPageProps } from './emptyPage.types';

export function EmptyPage({ origin, script, onDone }: EmptyPageProps) {
  return (
    <WebView<unknown>
      source={{ html: '<!doctype html>', baseUrl: origin }}
      injectedJavaScript={`${script}\nReactNativeWebView.postMessage('done');`}
      onMessage={onDone}
      containerStyle={styles.unseen}
      accessibilityElementsHidden
      importantForAccessibility="no-hide-descendants"
    />
  );
}

const styles = StyleSheet.create({
  unseen: { position: 'absolute', width: 1, height: 1, opacity: 0 },
});
