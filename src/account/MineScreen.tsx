import { useNavigation } from '@react-navigation/native';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useAuthStore } from '../auth/authStore';
import { APP_CONFIG } from '../core/config';
import {
  AppText,
  type AppTheme,
  Avatar,
  GroupedScreen,
  ListRow,
  ScreenHeader,
  SettingsSection,
  useThemedStyles,
} from '../ui';
import { Icon } from '../ui/icons/Icon';

export function MineScreen() {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const user = useAuthStore(state => state.user);
  return (
    <GroupedScreen safeArea={false}>
      <ScreenHeader title="我的" />
      <ScrollView contentContainerStyle={styles.content}>
        <View style={styles.person}>
          <Avatar source={{ uri: user?.avatar }} name={user?.nickname || '我'} size={60} />
          <View style={styles.names}>
            <AppText variant="title2" numberOfLines={1}>
              {user?.nickname || '登录 / 注册'}
            </AppText>
            <AppText variant="subhead" tone="secondary" numberOfLines={1}>
              澄语号：{user?.account || '还未设置'}
            </AppText>
          </View>
        </View>
        <SettingsSection>
          <ListRow
            title="帮助"
            leading={<Icon name="help-circle-outline" />}
            onPress={() => navigation.navigate('HelpCenter')}
          />
          {APP_CONFIG.env !== 'prod' && (
            <ListRow
              title="开发"
              leading={<Icon name="code-tags" />}
              onPress={() => navigation.navigate('DeveloperTools')}
            />
          )}
          <ListRow
            title="设置"
            leading={<Icon name="cog-outline" />}
            onPress={() => navigation.navigate('Settings')}
          />
        </SettingsSection>
      </ScrollView>
    </GroupedScreen>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    content: { padding: spacing.space4, gap: spacing.space4 },
    person: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space4,
      padding: spacing.space4,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
    names: { flex: 1, gap: spacing.space1 },
  });
