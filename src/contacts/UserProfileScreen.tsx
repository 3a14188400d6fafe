import { StackActions, useNavigation } from '@react-navigation/native';
import { queryOptions, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { ownUserId } from '../auth/ownUser';
import type { ScreenProps } from '../core/navigation/routes';
import { isBotUser } from '../im/people/bots';
import { friendApi } from '../im/people/friendApi';
import { useFriendStore } from '../im/people/friendStore';
import { nameOf } from '../people/person';
import {
  AppText,
  type AppTheme,
  Avatar,
  Button,
  GroupedScreen,
  LoadingState,
  NetworkError,
  useIsOpen,
  useThemedStyles,
} from '../ui';
import { ApplyDialog } from './ApplyDialog';
import { FriendSettings } from './FriendSettings';

/** Asked again when the person becomes a friend or ceases to be one. */
const profileQuery = (userId: string, isListed: boolean) =>
  queryOptions({
    queryKey: ['userProfile', userId, { isListed }],
    queryFn: () => friendApi.getFriendBasicProfile(userId),
    staleTime: 0,
    gcTime: 0,
  });

export function UserProfileScreen({ userId }: ScreenProps<'UserProfile'>) {
  const navigation = useNavigation();
  const isOpen = useIsOpen();
  const styles = useThemedStyles(createStyles);
  const friend = useFriendStore(({ friends }) => friends.find(held => held.userId === userId));
  const {
    data: profile,
    isPending,
    refetch,
  } = useQuery(profileQuery(userId, friend !== undefined));
  const [isApplying, setIsApplying] = useState(false);

  // What this device knows of a friend shows at once, and without a network.
  if (!friend && !profile) {
    return (
      <GroupedScreen safeArea={false}>
        {isPending ? (
          <LoadingState text="加载中..." style={styles.fill} />
        ) : (
          <NetworkError
            title="无法加载用户资料"
            description="获取用户资料失败"
            onButtonPress={() => void refetch()}
          />
        )}
      </GroupedScreen>
    );
  }

  const isFriend = profile?.isFriend ?? friend !== undefined;
  const name = (friend && nameOf(friend)) || profile?.nickname || profile?.username || '未知用户';
  const canApply = !isFriend && userId !== ownUserId() && !isBotUser(userId);
  return (
    <GroupedScreen safeArea={false}>
      <ScrollView style={styles.fill} contentContainerStyle={styles.content}>
        <View style={styles.card}>
          <Avatar source={{ uri: profile?.avatar || friend?.avatar }} name={name} size={60} />
          <View style={styles.fill}>
            <AppText variant="title2">{name}</AppText>
            {isFriend && !!profile?.realName && <Detail text={`姓名：${profile.realName}`} />}
            {profile && <Detail text={`澄语号：${profile.account || '未设置'}`} />}
            {isFriend && !!profile?.city && <Detail text={profile.city} />}
          </View>
        </View>
        {isFriend && friend && (
          <FriendSettings
            friend={friend}
            onUnfriended={() => isOpen() && navigation.dispatch(StackActions.popToTop())}
          />
        )}
      </ScrollView>
      {(isFriend || canApply) && (
        <SafeAreaView edges={['bottom']} style={styles.bar}>
          <View style={styles.action}>
            {isFriend ? (
              <Button
                title="发消息"
                size="large"
                onPress={() =>
                  navigation.navigate('ChatRoom', { sessionId: userId, name }, { pop: true })
                }
              />
            ) : (
              <Button title="添加到通讯录" size="large" onPress={() => setIsApplying(true)} />
            )}
          </View>
        </SafeAreaView>
      )}
      <ApplyDialog
        visible={isApplying}
        onClose={() => setIsApplying(false)}
        person={{ userId, name }}
      />
    </GroupedScreen>
  );
}

function Detail({ text }: { text: string }) {
  return (
    <AppText variant="subhead" tone="secondary">
      {text}
    </AppText>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    fill: { flex: 1 },
    content: { padding: spacing.space4, gap: spacing.space4 },
    card: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space4,
      padding: spacing.space4,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
    bar: { backgroundColor: colors.surface.primary },
    action: { paddingHorizontal: spacing.space4, paddingVertical: spacing.space3 },
  });
