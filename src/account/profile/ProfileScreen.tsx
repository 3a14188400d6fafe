import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { ScrollView } from 'react-native';
import { useAuthStore } from '../../auth/authStore';
import type { ScreenProps } from '../../core/navigation/routes';
import { profileQuery } from '../../im/people/friendApi';
import { ProfileCard } from '../../people/ProfileCard';
import { Avatar, Button, Empty, GroupedScreen, QueryView, useAppTheme } from '../../ui';
import { OwnPage } from '../MineScreen';

/** Where pages and banners lead: the user's own page, or what anybody may see of somebody else. */
export function ProfileScreen({ userId }: ScreenProps<'Profile'>) {
  const ownId = useAuthStore(state => state.user?.id);
  return (
    <GroupedScreen safeArea={false}>
      {userId && userId !== ownId ? <OtherPage userId={userId} /> : <OwnPage />}
    </GroupedScreen>
  );
}

function OtherPage({ userId }: { userId: string }) {
  const navigation = useNavigation();
  const { spacing } = useAppTheme();
  const query = useQuery(profileQuery(userId));
  return (
    <QueryView query={query} failure={{ title: '无法加载用户资料', otherwise: '获取用户资料失败' }}>
      {profile => {
        if (!profile) return <Empty title="无法加载用户资料" />;
        const { nickname, realName, username, avatar, signature } = profile;
        const name = nickname || realName;
        return (
          <ScrollView contentContainerStyle={{ padding: spacing.space4, gap: spacing.space4 }}>
            <ProfileCard
              picture={<Avatar source={{ uri: avatar }} name={name} size={60} />}
              name={name}
              details={[username && `用户名: ${username}`, signature]}
            />
            <Button
              title="发消息"
              size="large"
              onPress={() => navigation.navigate('ChatRoom', { sessionId: userId, name })}
            />
          </ScrollView>
        );
      }}
    </QueryView>
  );
}
