/** The page that the agent on a computer serves itself. */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { logWarn } from '../../core/log';
import { navigateToWebView } from '../../core/navigation/navigation';
import type { ScreenProps } from '../../core/navigation/routes';
import { webViewHistoryScript } from '../../media/browser/history';
import { PageArea } from '../../media/browser/PageArea';
import { useWebViewBack } from '../../media/browser/useWebViewBack';
import { agentRemoteApi } from '../../personas/agentRemoteApi';
import { WebView } from '../../platform/pages/webView';
import type { WebViewHandle } from '../../platform/pages/webView.types';
import { openUrl } from '../../platform/sharing/openUrl';
import { atTime } from '../../platform/system/atTime';
import {
  type AppTheme,
  BackButton,
  Empty,
  LoadingState,
  Screen,
  ScreenHeader,
  TextButton,
  useThemedStyles,
} from '../../ui';
import { judgeRequest, renewalDelay } from './agentPage';

export function AgentRemoteScreen({ deviceId, url, sessionExpiresAt }: ScreenProps<'AgentRemote'>) {
  const styles = useThemedStyles(createStyles);
  const webView = useRef<WebViewHandle>(null);
  const { goBack, onMessage, onNavigationStateChange } = useWebViewBack(webView);
  const [page, setPage] = useState({ url, ticketCount: 1 });
  const [state, setState] = useState<'loading' | 'shown' | 'disconnected'>('loading');

  const renew = () => {
    setState('loading');
    agentRemoteApi.requestTicket(deviceId).then(
      ticket => setPage(({ ticketCount }) => ({ url: ticket.url, ticketCount: ticketCount + 1 })),
      () => setState('disconnected'),
    );
  };
  /** A new ticket that the page doesn't see: opening it anywhere renews the session, by its cookie. */
  const [nextTicket, setNextTicket] = useState<string>();
  // Once: from then on the page asks for a ticket when it needs one.
  const renewInTime = useEffectEvent(() => {
    if (state !== 'shown') return renew();
    agentRemoteApi.requestTicket(deviceId).then(
      ticket => setNextTicket(ticket.url),
      error => logWarn('[AgentRemote] the session was not renewed', error),
    );
  });
  useEffect(
    () => atTime(Date.now() + renewalDelay(sessionExpiresAt), () => renewInTime()),
    [sessionExpiresAt],
  );

  const mayLoad = (address: string) => {
    const verdict = judgeRequest(address, page.url);
    if (verdict === 'reconnect') renew();
    if (verdict === 'browser') navigateToWebView(address);
    if (verdict === 'system') openUrl(address).catch(() => {});
    return verdict === 'page';
  };

  return (
    <Screen safeArea={false}>
      <ScreenHeader title="AI智能体" left={<BackButton onPress={goBack} />} />
      <PageArea>
        <WebView
          // A view of its own for each ticket: a step back must not lead to a used one.
          key={page.ticketCount}
          ref={webView}
          url={page.url}
          script={webViewHistoryScript}
          onRequest={mayLoad}
          onLoad={() => setState('shown')}
          onError={() => setState('disconnected')}
          onNavigate={onNavigationStateChange}
          onMessage={onMessage}
        />
        {nextTicket && (
          // What is being typed in the page stays there.
          <View aria-hidden style={styles.unseen}>
            <WebView
              url={nextTicket}
              onRequest={address => judgeRequest(address, nextTicket) === 'page'}
              onLoad={() => setNextTicket(undefined)}
              onError={() => setNextTicket(undefined)}
              onNavigate={() => {}}
            />
          </View>
        )}
        {state !== 'shown' && (
          <View style={styles.cover}>
            {state === 'loading' ? (
              <LoadingState size="large" />
            ) : (
              <>
                <Empty
                  title="连接已断开"
                  description="电脑可能暂时离线，重新连接即可继续。"
                  buttonText="重新连接"
                  onButtonPress={renew}
                  style={styles.notice}
                />
                <TextButton title="返回" onPress={goBack} />
              </>
            )}
          </View>
        )}
      </PageArea>
    </Screen>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    cover: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.background.canvas,
    },
    unseen: { position: 'absolute', width: 1, height: 1, opacity: 0 },
    notice: { flexGrow: 0, paddingBottom: spacing.space2 },
  });
