import { useNavigation } from '@react-navigation/native';
import { ScrollView, StyleSheet } from 'react-native';
import { APP_CONFIG } from '../core/config';
import { type ThemeMode, useSettingsStore } from '../core/device/settings';
import { useYouthModeStore } from '../core/device/youthMode';
import { device } from '../platform/system/device';
import {
  type AppTheme,
  choose,
  confirm,
  GroupedScreen,
  ListRow,
  LoadingState,
  RowSection,
  SettingsRow,
  SwitchRow,
  useAction,
  useThemedStyles,
} from '../ui';
import { signOut } from './security/changes';

const APPEARANCES: Record<ThemeMode, string> = {
  system: '跟随系统',
  light: '浅色',
  dark: '深色',
};

/** Megabytes. */
const DOWNLOAD_LIMITS = [5, 10, 20, 50, 100, 200];

export function SettingsScreen() {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const leaving = useAction(signOut, { failure: '退出登录失败' });
  const isYouthMode = useYouthModeStore(state => state.enabled);
  const { themeMode, autoDownloadMedia, autoDownloadMaxSizeMB, setAutoDownloadMedia } =
    useSettingsStore();
  const version = device.appVersion();

  return (
    <GroupedScreen safeArea={false}>
      <ScrollView contentContainerStyle={styles.content}>
        <RowSection title="账号">
          <SettingsRow label="个人资料" onPress={() => navigation.navigate('EditProfile')} />
          <SettingsRow label="账号与安全" onPress={() => navigation.navigate('AccountSecurity')} />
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
        </RowSection>
        <RowSection title="通用">
          <SettingsRow label="外观" value={APPEARANCES[themeMode]} onPress={chooseAppearance} />
          <SettingsRow label="聊天记录迁移" onPress={() => navigation.navigate('Migration')} />
          <SwitchRow
            label="自动下载"
            description="自动下载图片/视频/语音/文件"
            value={autoDownloadMedia}
            onValueChange={setAutoDownloadMedia}
          />
          <SettingsRow
            label="自动下载上限"
            value={`${autoDownloadMaxSizeMB} MB`}
            onPress={chooseDownloadLimit}
          />
        </RowSection>
        <RowSection title="支持">
          <SettingsRow label="帮助中心" onPress={() => navigation.navigate('HelpCenter')} />
          <SettingsRow label="关于澄语" value={version && `V${version}`} />
        </RowSection>
        <RowSection>
          <ListRow
            title="退出登录"
            danger
            showChevron={false}
            trailing={leaving.isBusy && <LoadingState />}
            onPress={async () => !leaving.isBusy && (await confirmSignOut()) && leaving.run()}
          />
        </RowSection>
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
    '选择应用显示模式',
  );
  if (chosen) setThemeMode(chosen);
}

async function chooseDownloadLimit(): Promise<void> {
  const { autoDownloadMaxSizeMB: limit, setAutoDownloadMaxSizeMB } = useSettingsStore.getState();
  const chosen = await choose(
    '自动下载上限',
    DOWNLOAD_LIMITS.map(value => ({
      value,
      label: `${value} MB`,
      selected: value === limit,
    })),
    `仅自动下载小于该大小的文件（当前：${limit} MB）`,
  );
  if (chosen) setAutoDownloadMaxSizeMB(chosen);
}

const confirmSignOut = () =>
  confirm('退出登录', '确定要退出当前账号吗？', { confirmText: '退出登录', danger: true });

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({ content: { padding: spacing.space4, gap: spacing.space5 } });
