import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { Pressable, StyleSheet, View } from 'react-native';
import { useAuthStore } from '../../auth/authStore';
import { navigateToCompany } from '../../core/navigation/navigation';
import type { ScreenProps } from '../../core/navigation/routes';
import {
  AppText,
  type AppTheme,
  Avatar,
  Button,
  Empty,
  QueryList,
  Screen,
  Tag,
  useThemedStyles,
} from '../../ui';
import { actionLabel, type BotPlace, directoryQuery, useInstallation } from './botDirectory';

export function AppBotDirectoryScreen({ groupId }: ScreenProps<'AppBotDirectory'>) {
  const organizationId = useAuthStore(state => state.workspace.tenantId?.trim());
  return (
    <Screen safeArea={false}>
      {organizationId ? (
        <Directory groupId={groupId} organizationId={organizationId} />
      ) : (
        <Empty
          title="应用机器人由企业提供"
          buttonText="请先开通企业 >"
          onButtonPress={navigateToCompany}
        />
      )}
    </Screen>
  );
}

function Directory(place: BotPlace) {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const bots = useQuery(directoryQuery(place));
  const { setInstalled, busyAppId } = useInstallation(place, 'AppBotDirectory');
  return (
    <QueryList
      query={bots}
      keyOf={({ appId }) => appId}
      empty={<Empty title="当前企业暂无可用应用机器人" />}
      renderItem={({ appId, displayName, avatar, description, installed }) => (
        <View style={styles.row}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={displayName}
            onPress={() =>
              navigation.navigate('AppBotProfile', { ...place, appId, canManage: true, installed })
            }
            style={({ pressed }) => [styles.bot, pressed && styles.pressed]}
          >
            <Avatar source={{ uri: avatar }} name={displayName} size={48} />
            <View style={styles.texts}>
              <View style={styles.title}>
                <AppText variant="bodyMedium" numberOfLines={1}>
                  {displayName}
                </AppText>
                <Tag text="应用机器人" />
                {installed && <Tag text="已安装" tone="success" />}
              </View>
              <AppText variant="footnote" tone="tertiary" numberOfLines={2}>
                {description || '暂无介绍'}
              </AppText>
            </View>
          </Pressable>
          <Button
            size="small"
            type={installed ? 'secondary' : 'primary'}
            title={actionLabel(installed, busyAppId === appId)}
            accessibilityLabel={`${actionLabel(installed, busyAppId === appId)} ${displayName}`}
            textStyle={installed && !busyAppId && styles.danger}
            disabled={busyAppId !== undefined}
            onPress={() => setInstalled(appId, !installed)}
          />
        </View>
      )}
    />
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', paddingRight: spacing.space4 },
    bot: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      padding: spacing.space3,
      paddingLeft: spacing.space4,
      outlineOffset: -2,
    },
    pressed: { backgroundColor: colors.background.selected },
    texts: { flex: 1, gap: spacing.space1 },
    title: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.space1 },
    danger: { color: colors.text.danger },
  });
