/** One web page inside the app: links of messages and articles, banners and workbench entries. */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import { mayGetCredentials, withoutCredentials } from '../../core/ownPages';
import { WebView } from '../../platform/pages/webView';
import type { WebViewHandle } from '../../platform/pages/webView.types';
import { environment } from '../../platform/system/environment';
import {
  type AppTheme,
  BackButton,
  EmptyState,
  IconButton,
  LoadingState,
  Screen,
  ScreenHeader,
  useThemedStyles,
} from '../../ui';
import { credentialHeaders, credentialScript } from './credentials';
import { noteCredentials } from './ForgetCredentials';
import { webViewHistoryScript } from './history';
import { openOutside } from './openOutside';
import { PageArea } from './PageArea';
import { usePageJumps } from './usePageJumps';
import { useWebViewBack } from './useWebViewBack';
import { WebViewMoreMenu } from './WebViewMoreMenu';

export function WebViewScreen({ url, title = '', saasToken, tenantId }: ScreenProps<'WebView'>) {
  const credentials =
    saasToken && tenantId && mayGetCredentials(url) ? { saasToken, tenantId } : null;
  const isTrusted = credentials !== null;
  useEffect(() => {
    if (isTrusted) void noteCredentials(url);
  }, [isTrusted, url]);
  const styles = useThemedStyles(createStyles);
  const webView = useRef<WebViewHandle>(null);
  const back = useWebViewBack(webView);
  const followPage = usePageJumps();
  const [state, setState] = useState<'loading' | 'shown' | 'failed'>('loading');
  /** Where the person is by now. */
  const [address, setAddress] = useState(url);
  const [isMenuOpen, setIsMenuOpen] = useState(false);

  const reload = () => {
    setState('loading');
    webView.current?.reload();
  };

  return (
    <Screen safeArea={false}>
      <ScreenHeader
        title={title}
        left={<BackButton onPress={back.goBack} />}
        right={
          <IconButton
            icon="dots-horizontal"
            accessibilityLabel="更多"
            onPress={() => setIsMenuOpen(true)}
          />
        }
      />
      <PageArea>
        <WebView
          ref={webView}
          url={url}
          headers={credentials ? credentialHeaders(credentials) : undefined}
          mayLocate={mayGetCredentials(address)}
          script={(credentials ? credentialScript(url, credentials) : '') + webViewHistoryScript}
          onLoad={() => setState('shown')}
          onError={() => setState('failed')}
          onNavigate={step => {
            setAddress(step.url);
            back.onNavigationStateChange(step);
          }}
          onMessage={text => back.onMessage(text) || void followPage(text)}
        />
        {state !== 'shown' && (
          <View style={styles.cover}>
            {state === 'loading' ? (
              <LoadingState size="large" />
            ) : (
              <Failure address={address} reload={reload} />
            )}
          </View>
        )}
      </PageArea>
      <WebViewMoreMenu
        visible={isMenuOpen}
        address={withoutCredentials(address)}
        title={title}
        onClose={() => setIsMenuOpen(false)}
        onRefresh={reload}
      />
    </Screen>
  );
}

function Failure({ address, reload }: { address: string; reload(): void }) {
  // An app whose own servers are encrypted loads nothing that isn't.
  const isBarred = /^http:/i.test(address) && /^https:/i.test(environment.baseURL);
  if (!isBarred)
    return <EmptyState title="页面加载失败" buttonText="重试" onButtonPress={reload} />;
  return (
    <EmptyState
      title="无法在应用内打开"
      description="该链接使用 HTTP 非加密协议，请谨慎访问"
      buttonText="在浏览器中打开"
      onButtonPress={() => openOutside(address)}
    />
  );
}

const createStyles = ({ colors }: AppTheme) =>
  StyleSheet.create({
    cover: {
      ...StyleSheet.absoluteFill,
      justifyContent: 'center',
      backgroundColor: colors.background.canvas,
    },
  });
