import { StackActions, useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { ownUserId } from '../auth/ownUser';
import type { ScreenProps } from '../core/navigation/routes';
import { useRefetchOnFocus } from '../core/query/useRefetchOnFocus';
import { CS_BOT_USERNAME } from '../im/customerService/csStore';
import { isViewingConversation } from '../im/messages/banner';
import { isApplicationBotUser, isBotUser } from '../im/people/bots';
import { profileQuery } from '../im/people/friendApi';
import { findContact, useFriendStore } from '../im/people/friendStore';
import { ProfileCard } from '../people/ProfileCard';
import { nameOf } from '../people/person';
import {
  ActionBar,
  type AppTheme,
  Avatar,
  Button,
  GroupedScreen,
  NetworkError,
  PageSpinner,
  RowSection,
  useThemedStyles,
} from '../ui';
import { ApplyDialog } from './ApplyDialog';
import { CallButton } from './CallButton';
import { FriendSettings } from './FriendSettings';
import { BlockSwitch } from './ServerSwitch';

/** As many lines as most friends have: nothing below moves when they come. */
const ROOM_FOR_DETAILS = [' ', '  ', '   '];

export function UserProfileScreen({ userId }: ScreenProps<'UserProfile'>) {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const friend = useFriendStore(state => findContact(state, userId));
  const query = useQuery({ ...profileQuery(userId), staleTime: 0 });
  useRefetchOnFocus(query);
  const { refetch } = query;
  // What a chat has asked before may be from before a friendship.
  const isPending = !query.isFetchedAfterMount;
  const profile = isPending ? undefined : query.data;
  const [isApplying, setIsApplying] = useState(false);

  // What this device knows of a friend shows at once, and without a network.
  if (!friend && !profile) {
    return (
      <GroupedScreen safeArea={false}>
        {isPending ? (
          <PageSpinner text="加载中..." />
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
  const avatar = profile?.avatar || friend?.avatar;
  const isProgram =
    isBotUser(userId) ||
    isApplicationBotUser(userId, profile?.roleId) ||
    userId === CS_BOT_USERNAME;
  const canApply = !isFriend && userId !== ownUserId() && !isProgram;
  const openChat = () => {
    // Back to the chat with them, if that led here. Another one, as a group's, stays as it was left.
    const below = navigation.getState()?.routes.findLast(route => route.name === 'ChatRoom');
    const pop = isViewingConversation(below, userId);
    navigation.navigate('ChatRoom', { sessionId: userId, name }, { pop });
  };
  return (
    <GroupedScreen safeArea={false}>
      <ScrollView
        style={styles.fill}
        contentContainerStyle={styles.content}
        keyboardShouldPersistTaps="handled"
      >
        <ProfileCard
          picture={<Avatar source={{ uri: avatar }} name={name} size={60} />}
          name={name}
          details={
            isPending
              ? ROOM_FOR_DETAILS
              : [
                  isFriend && profile?.realName && `姓名：${profile.realName}`,
                  profile && `澄语号：${profile.account || '未设置'}`,
                  isFriend && profile?.city,
                ]
          }
        />
        {isFriend && friend && (
          <FriendSettings
            friend={friend}
            profile={profile}
            onUnfriended={() => navigation.dispatch(StackActions.popToTop())}
          />
        )}
        {!isFriend && profile?.isBlocked && (
          <RowSection>
            <BlockSwitch userId={userId} isBlocked onSaved={refetch} />
          </RowSection>
        )}
      </ScrollView>
      {(isFriend || canApply) && (
        <ActionBar>
          {isFriend && !isBotUser(userId) && (
            <CallButton
              person={{ userId, name, avatar }}
              roleId={profile?.roleId ?? friend?.roleId}
            />
          )}
          {isFriend ? (
            <Button title="发消息" size="large" onPress={openChat} />
          ) : (
            <Button title="添加到通讯录" size="large" onPress={() => setIsApplying(true)} />
          )}
        </ActionBar>
      )}
      <ApplyDialog
        visible={isApplying}
        onClose={() => setIsApplying(false)}
        person={{ userId, name }}
        onLeave={navigation.goBack}
      />
    </GroupedScreen>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    fill: { flex: 1 },
    content: { padding: spacing.space4, gap: spacing.space4 },
  });
