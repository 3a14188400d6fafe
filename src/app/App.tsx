/** The root: theme, the question for consent, then the navigator once the session is known. */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { StatusBar, useColorScheme, View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { useAuthBootstrap } from '../auth/authBootstrap';
import { useAuthStore } from '../auth/authStore';
import { getCurrentConfig } from '../core/config';
import { grantPrivacyConsent, hasPrivacyConsent } from '../core/device/privacyConsent';
import { useSettingsStore } from '../core/device/settings';
import { logError, logWarn } from '../core/log';
import { openUrl } from '../platform/sharing/openUrl';
import { device } from '../platform/system/device';
import { exitApp } from '../platform/system/exitApp';
import { claimInstance } from '../platform/system/instance';
import { PrivacyConsentModal } from '../signin/PrivacyConsentModal';
import { OverlayHost } from '../ui/overlays/OverlayHost';
import { lazyScreen } from '../ui/screens/lazyScreen';
import { Empty } from '../ui/states/Empty';
import { resolveTheme, ThemeProvider } from '../ui/theme/theme';
import { whenIdle } from './idle';
import { useNotifications } from './notices/useNotifications';
import { SignedOut } from './SignedOut';
import { registerDeviceSteps } from './signOutSteps';

/** Its screens take the database for granted, so they wait for it. */
const SignedIn = lazyScreen(async () => {
  const [{ SignedIn }] = await Promise.all([
    import('./SignedIn'),
    // After a failure the start tries again, and logs it.
    import('../storage').then(({ sqliteService }) => sqliteService.ensureOpen().catch(() => {})),
  ]);
  return SignedIn;
});

registerDeviceSteps();

const { persist } = useSettingsStore;

/** "unknown" until the stored answer is read: nothing shows for that moment. */
type Consent = 'unknown' | 'given' | 'refused';

export function App() {
  const themeMode = useSettingsStore(state => state.themeMode);
  const theme = resolveTheme(themeMode, useColorScheme());
  // Until then the phone keeps its own look: an iPhone tells of no change that is undone at once.
  const isChoiceRead = useSyncExternalStore(persist.onFinishHydration, persist.hasHydrated);
  const instance = useInstance();
  return (
    <SafeAreaProvider>
      <ThemeProvider theme={theme} followsDevice={!isChoiceRead || themeMode === 'system'}>
        <View style={{ flex: 1, backgroundColor: theme.colors.background.canvas }}>
          <StatusBar barStyle={theme.name === 'dark' ? 'light-content' : 'dark-content'} />
          {instance === 'waiting' && (
            <Empty
              title="澄语已在另一个标签页中打开"
              description="关闭那个标签页后，这里会自动继续"
            />
          )}
          {instance === 'impossible' && (
            <Empty
              title="无法在这里打开澄语"
              description="浏览器在这里不能保存数据。请用普通窗口打开，不要用隐私窗口；地址须以 https 开头或为 localhost；Safari 须为 26 或更新的版本"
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
      {consent === 'given' && hasHydrated && isBootstrapped && <Screens />}
      <PrivacyConsentModal
        visible={consent === 'refused'}
        onAccept={accept}
        onReject={() => device.os === 'android' && exitApp()}
        onViewPolicy={openPolicy}
      />
    </>
  );
}

/** What was open for one person is closed when another signs in or out. */
function Screens() {
  const userId = useAuthStore(state => (state.isAuthenticated ? state.user?.id : undefined));
  useNotifications();
  useEffect(() => (userId === undefined ? whenIdle(getReady) : undefined), [userId]);
  return userId === undefined ? <SignedOut /> : <SignedIn key={userId} />;
}

/** While the person types their number. What can't be fetched now is fetched at sign-in. */
async function getReady(): Promise<void> {
  try {
    await SignedIn.preload();
    await (await import('./startUp')).startUp();
  } catch (error) {
    logWarn('[App] Could not load ahead:', error);
  }
}
