import { useNavigation } from '@react-navigation/native';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useAuthStore } from '../auth/authStore';
import { BannerCarousel } from '../media/BannerCarousel';
import { ProfileCard } from '../people/ProfileCard';
import {
  AppText,
  type AppTheme,
  Avatar,
  GroupedScreen,
  IconButton,
  LoadingState,
  ScreenHeader,
  useAppTheme,
  useThemedStyles,
} from '../ui';
import { Icon } from '../ui/icons/Icon';
import { DiscoverMenu } from './DiscoverMenu';
import { MineMenu } from './MineMenu';
import { useAvatarChange } from './profile/useAvatarChange';

/** The number by which the server knows the place of this page's banners. */
const BANNER_SCENE = 5;

export function MineScreen() {
  return (
    <GroupedScreen safeArea={false}>
      <ScreenHeader title="我的" />
      <OwnPage />
    </GroupedScreen>
  );
}

export function OwnPage() {
  const styles = useThemedStyles(createStyles);
  return (
    <ScrollView contentContainerStyle={styles.content}>
      <OwnCard />
      <DiscoverMenu />
      <MineMenu />
      <BannerCarousel scene={BANNER_SCENE} />
    </ScrollView>
  );
}

function OwnCard() {
  const navigation = useNavigation();
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const user = useAuthStore(state => state.user);
  const avatar = useAvatarChange({ done: '头像更新成功', failure: '头像更新失败，请重试' });
  return (
    <ProfileCard
      picture={
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="更换头像"
          onPress={avatar.start}
          style={styles.picture}
        >
          {avatar.isBusy ? (
            <LoadingState />
          ) : (
            <Avatar source={{ uri: user?.avatar }} name={user?.nickname || '我'} size={60} />
          )}
        </Pressable>
      }
      name={user?.nickname || '登录 / 注册'}
      details={[user?.account && `澄语号：${user.account}`]}
      trailing={
        <View style={styles.buttons}>
          <IconButton
            icon="qrcode"
            accessibilityLabel="我的二维码"
            onPress={() => navigation.navigate('MyQrCode')}
          />
          <IconButton
            icon="chevron-right"
            size={20}
            color={colors.icon.secondary}
            accessibilityLabel="账号与偏好"
            onPress={() => navigation.navigate('Settings')}
          />
        </View>
      }
    >
      {!user?.account && (
        <Pressable
          accessibilityRole="button"
          hitSlop={12}
          onPress={() => navigation.navigate('AccountSecurity')}
          style={styles.account}
        >
          <AppText variant="subhead" tone="secondary">
            澄语号：还未设置
          </AppText>
          <Icon name="pencil-outline" size={14} color={colors.icon.secondary} />
        </Pressable>
      )}
    </ProfileCard>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    content: { padding: spacing.space4, gap: spacing.space4 },
    picture: { width: 60, height: 60, justifyContent: 'center' },
    account: { flexDirection: 'row', alignItems: 'center', gap: spacing.space1 },
    // The arrow stands in line with those of the rows below.
    buttons: { flexDirection: 'row', marginLeft: -spacing.space3, marginRight: -spacing.space3 },
  });
