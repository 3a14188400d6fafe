/** The root: theme, the question for consent, then the navigator once the session is known. */
import { QueryClientProvider } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { StatusBar, useColorScheme, View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { useAuthBootstrap } from '../auth/authBootstrap';
import { useAuthStore } from '../auth/authStore';
import { getCurrentConfig } from '../core/config';
import { grantPrivacyConsent, hasPrivacyConsent } from '../core/device/privacyConsent';
import { useSettingsStore } from '../core/device/settings';
import { logError } from '../core/log';
import { queryClient } from '../core/query/queryClient';
import { device } from '../platform/system/device';
import { exitApp } from '../platform/system/exitApp';
import { claimInstance } from '../platform/system/instance';
import { openUrl } from '../platform/system/openUrl';
import { PrivacyConsentModal } from '../signin/PrivacyConsentModal';
import { EmptyState, OverlayHost } from '../ui';
import { resolveTheme, ThemeProvider } from '../ui/theme/theme';
import { AppNavigator } from './AppNavigator';
import { startUp } from './startUp';

/** "unknown" until the stored answer is read: nothing shows for that moment. */
type Consent = 'unknown' | 'given' | 'refused';

export function App() {
  const theme = resolveTheme(
    useSettingsStore(state => state.themeMode),
    useColorScheme(),
  );
  const instance = useInstance();
  return (
    <SafeAreaProvider>
      <ThemeProvider theme={theme}>
        <View style={{ flex: 1, backgroundColor: theme.colors.background.canvas }}>
          <StatusBar barStyle={theme.name === 'dark' ? 'light-content' : 'dark-content'} />
          {instance === 'waiting' && (
            <EmptyState
              title="澄语已在另一个标签页中打开"
              description="关闭那个标签页后，这里会自动继续"
            />
          )}
          {instance === 'impossible' && (
            <EmptyState
              title="无法在这里打开澄语"
              description="浏览器只为 https 和 localhost 地址安全地保存数据"
            />
          )}
          {instance === 'ours' && <Content />}
          <OverlayHost />
        </View>
      </ThemeProvider>
    </SafeAreaProvider>
  );
}

/** The database serves one running app: a second tab waits for its turn. */
function useInstance() {
  const [instance, setInstance] = useState<'unknown' | 'waiting' | 'ours' | 'impossible'>(
    'unknown',
  );
  useEffect(() => {
    claimInstance(() => setInstance('waiting')).then(
      () => setInstance('ours'),
      () => setInstance('impossible'),
    );
  }, []);
  return instance;
}

function Content() {
  const [consent, setConsent] = useState<Consent>('unknown');
  const hasHydrated = useAuthStore(state => state._hasHydrated);
  const isBootstrapped = useAuthStore(state => state._bootstrapComplete);
  const isAuthenticated = useAuthStore(state => state.isAuthenticated);
  useAuthBootstrap();

  useEffect(() => {
    hasPrivacyConsent().then(
      given => setConsent(given ? 'given' : 'refused'),
      error => {
        logError('[App] Failed to load privacy consent:', error);
        setConsent('refused');
      },
    );
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs again for the next person
  useEffect(() => {
    if (hasHydrated && consent === 'given') startUp();
  }, [hasHydrated, consent, isAuthenticated]);

  const accept = async () => {
    try {
      await grantPrivacyConsent();
      setConsent('given');
    } catch (error) {
      logError('[App] Failed to save privacy consent:', error);
    }
  };

  const openPolicy = () =>
    openUrl(`${getCurrentConfig().baseURL}/privacy.html`).catch(error =>
      logError('[App] Failed to open the privacy policy:', error),
    );

  return (
    <>
      {consent === 'given' && (
        <QueryClientProvider client={queryClient}>
          {hasHydrated && isBootstrapped && <AppNavigator />}
        </QueryClientProvider>
      )}
      <PrivacyConsentModal
        visible={consent === 'refused'}
        onAccept={accept}
        onReject={() => device.os === 'android' && exitApp()}
        onViewPolicy={openPolicy}
      />
    </>
  );
}
