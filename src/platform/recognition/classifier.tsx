import { Asset } from 'expo-asset';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { WebView } from 'react-native-webview';
import type { ClassifierProps } from './classifier.types';

export function Classifier({ onStart, onMessage, onError }: ClassifierProps) {
  const view = useRef<WebView<unknown>>(null);
  const [page, setPage] = useState<string | null>(null);
  const [life, setLife] = useState(0);

  useEffect(() => {
    Asset.fromModule(require('../../../assets/nsfw/index.html'))
      .downloadAsync()
      .then(({ localUri }) => setPage(localUri), onError);
  }, [onError]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each life of the view is a start
  useEffect(() => onStart(text => view.current?.postMessage(text)), [onStart, life]);
  const restart = () => setLife(count => count + 1);

  if (!page) return null;
  return (
    <View aria-hidden style={styles.hidden}>
      <WebView<unknown>
        key={life}
        ref={view}
        source={{ uri: page }}
        originWhitelist={['*']}
        allowFileAccess
        allowingReadAccessToURL={page}
        onMessage={event => onMessage(event.nativeEvent.data)}
        onError={onError}
        onRenderProcessGone={restart}
        onContentProcessDidTerminate={restart}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  hidden: { position: 'absolute', width: 1, height: 1, opacity: 0, pointerEvents: 'none' },
});
