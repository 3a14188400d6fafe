import { useNavigation } from '@react-navigation/native';
import { ScrollView, StyleSheet } from 'react-native';
import { useAuth } from '../auth/useAuth';
import { APP_CONFIG } from '../core/config';
import { type ThemeMode, useSettingsStore } from '../core/device/settings';
import { useYouthModeStore } from '../core/device/youthMode';
import { logWarn } from '../core/log';
import { getGlobalTCPManager } from '../im/connection/coordinator';
import { device } from '../platform/system/device';
import {
  type AppTheme,
  Button,
  choose,
  confirm,
  GroupedScreen,
  SettingsRow,
  SettingsSection,
  useThemedStyles,
} from '../ui';

const APPEARANCES: Record<ThemeMode, string> = {
  system: '跟随系统',
  light: '浅色',
  dark: '深色',
};

export function SettingsScreen() {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const { loading, logout } = useAuth();
  const isYouthMode = useYouthModeStore(state => state.enabled);
  const themeMode = useSettingsStore(state => state.themeMode);
  const version = device.appVersion();

  return (
    <GroupedScreen safeArea={false}>
      <ScrollView contentContainerStyle={styles.content}>
        <SettingsSection title="账号">
          <SettingsRow
            label="青少年模式"
            value={isYouthMode ? '已开启' : '未开启'}
            onPress={() => navigation.navigate('YouthMode')}
          />
          <SettingsRow
            label="消息通知"
            onPress={() => navigation.navigate('NotificationSettings')}
          />
          <SettingsRow
            label="隐私"
            onPress={() =>
              navigation.navigate('ArticleDetail', { id: APP_CONFIG.articles.privacyAgreement })
            }
          />
        </SettingsSection>
        <SettingsSection title="通用">
          <SettingsRow label="外观" value={APPEARANCES[themeMode]} onPress={chooseAppearance} />
        </SettingsSection>
        <SettingsSection title="支持">
          <SettingsRow label="帮助中心" onPress={() => navigation.navigate('HelpCenter')} />
          <SettingsRow label="关于澄语" value={version && `V${version}`} />
        </SettingsSection>
        <Button
          title="退出登录"
          type="danger"
          size="large"
          loading={loading}
          onPress={() => confirmSignOut(logout)}
        />
      </ScrollView>
    </GroupedScreen>
  );
}

async function chooseAppearance(): Promise<void> {
  const { themeMode, setThemeMode } = useSettingsStore.getState();
  const modes = Object.keys(APPEARANCES) as ThemeMode[];
  const chosen = await choose(
    '外观',
    modes.map(value => ({ value, label: APPEARANCES[value], selected: value === themeMode })),
  );
  if (chosen) setThemeMode(chosen);
}

async function confirmSignOut(logout: () => Promise<void>) {
  const answers = { confirmText: '退出登录', danger: true };
  if (!(await confirm('退出登录', '确定要退出当前账号吗？', answers))) return;
  getGlobalTCPManager().disconnect();
  // This phone is signed out in any case.
  logout().catch(error => logWarn('[Settings] Server sign-out failed:', error));
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({ content: { padding: spacing.space4, gap: spacing.space5 } });
