import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import {
  ActionBar,
  AppText,
  type AppTheme,
  Avatar,
  Button,
  QueryFallback,
  Screen,
  Tag,
  useThemedStyles,
} from '../../ui';
import { botApi } from './botApi';
import { actionLabel, useInstallation } from './botDirectory';

export function AppBotProfileScreen(props: ScreenProps<'AppBotProfile'>) {
  const { appId, organizationId, groupId = '', canManage } = props;
  const styles = useThemedStyles(createStyles);
  const bot = useQuery({
    queryKey: ['bot', { appId, organizationId }],
    queryFn: () => botApi.getDetail(appId, organizationId),
  });
  const [isInstalled, setIsInstalled] = useState(props.installed);
  const { setInstalled, busyAppId } = useInstallation({ groupId, organizationId }, 'AppBotProfile');
  if (!bot.data) return <QueryFallback query={bot} />;

  const { displayName, avatar, botUsername, description } = bot.data;
  const isBusy = busyAppId !== undefined;
  const toggle = async () => {
    if (await setInstalled(appId, !isInstalled)) setIsInstalled(!isInstalled);
  };
  return (
    <Screen safeArea={false}>
      <ScrollView contentContainerStyle={styles.content}>
        <Avatar source={{ uri: avatar }} name={displayName} size={72} />
        <AppText variant="title1">{displayName}</AppText>
        <AppText variant="subhead" tone="tertiary">{`@${botUsername}`}</AppText>
        <View style={styles.tags}>
          <Tag text="应用机器人" />
          {isInstalled && <Tag text="已安装" tone="success" />}
        </View>
        <AppText variant="callout" tone="secondary" style={styles.description}>
          {description || '暂无介绍'}
        </AppText>
      </ScrollView>
      {canManage && groupId !== '' && (
        <ActionBar>
          <Button
            size="large"
            type={isInstalled ? 'danger' : 'primary'}
            title={actionLabel(isInstalled, isBusy)}
            loading={isBusy}
            onPress={toggle}
          />
        </ActionBar>
      )}
    </Screen>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    content: { alignItems: 'center', gap: spacing.space2, padding: spacing.space8 },
    tags: { flexDirection: 'row', gap: spacing.space2 },
    description: { marginTop: spacing.space4, textAlign: 'center' },
  });
