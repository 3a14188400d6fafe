import { useQuery } from '@tanstack/react-query';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { ScreenProps } from '../core/navigation/routes';
import { groupApi } from '../im/groups/groupApi';
import { AppText, type AppTheme, Avatar, GroupedScreen, useThemedStyles } from '../ui';
import { QrCode } from '../ui/QrCode';
import { MissingGroup } from './MissingGroup';
import { useGroup } from './useGroup';

export function GroupQrCodeScreen({ groupId }: ScreenProps<'GroupQrCode'>) {
  const styles = useThemedStyles(createStyles);
  const { group, opening } = useGroup(groupId);
  const share = useQuery({
    queryKey: ['groupShareMessage', groupId],
    queryFn: () => groupApi.getGroupShareMessage(groupId),
    staleTime: 0,
  });
  if (!group) return <MissingGroup opening={opening} />;

  // The bare id serves until the hash id is there: whoever scans it can apply.
  const code = share.data?.hashId || groupId;
  return (
    <GroupedScreen safeArea={false}>
      <ScrollView contentContainerStyle={styles.content}>
        <View style={styles.card}>
          <View style={styles.head}>
            <Avatar
              isGroup
              source={{ uri: group.avatar }}
              name={group.groupName || groupId}
              size={56}
            />
            <View style={styles.texts}>
              <AppText variant="headline" numberOfLines={1}>
                {group.groupName}
              </AppText>
              <AppText variant="subhead" tone="tertiary">
                扫一扫二维码，加入群聊
              </AppText>
            </View>
          </View>
          <View style={styles.frame}>
            <QrCode value={`vey://group/${code}`} size={230} accessibilityLabel="群二维码" />
          </View>
          <AppText variant="subhead" tone="tertiary">
            用 澄语 扫一扫，加入群聊
          </AppText>
        </View>
      </ScrollView>
    </GroupedScreen>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    content: { flexGrow: 1, justifyContent: 'center', padding: spacing.space8 },
    card: {
      alignItems: 'center',
      gap: spacing.space6,
      padding: spacing.space6,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
    head: { alignSelf: 'stretch', flexDirection: 'row', alignItems: 'center', gap: spacing.space3 },
    texts: { flex: 1, gap: spacing.space1 },
    frame: {
      overflow: 'hidden',
      borderWidth: 1,
      borderColor: colors.border.default,
      borderRadius: radii.md,
    },
  });
