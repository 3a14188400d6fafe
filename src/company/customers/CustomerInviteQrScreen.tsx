import { skipToken, useQuery } from '@tanstack/react-query';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useAuthStore } from '../../auth/authStore';
import { explain } from '../../core/errors';
import { customerApi } from '../../im/organizations/customerApi';
import {
  AppText,
  type AppTheme,
  Avatar,
  Button,
  GroupedScreen,
  LoadingState,
  useThemedStyles,
} from '../../ui';
import { QrCode } from '../../ui/QrCode';

/** In a wide window the app is narrower than the window. */
const LARGEST_CODE = 250;

export function CustomerInviteQrScreen() {
  const styles = useThemedStyles(createStyles);
  const user = useAuthStore(state => state.user);
  const tenantId = useAuthStore(state => state.tenantId);
  const side = Math.min(useWindowDimensions().width - 180, LARGEST_CODE);
  const { data, error, isFetching, refetch } = useQuery({
    queryKey: ['customerQrcode', tenantId],
    queryFn: tenantId ? () => customerApi.getCustomerQrcode(tenantId) : skipToken,
  });
  const name = data?.userNickname || user?.nickname || user?.name || '用户';

  return (
    <GroupedScreen safeArea={false}>
      <ScrollView contentContainerStyle={styles.page}>
        <View style={styles.card}>
          <View style={styles.owner}>
            <Avatar
              source={{ uri: data?.userAvatar || user?.avatar || '' }}
              name={name}
              size={56}
            />
            <View style={styles.names}>
              <AppText variant="headline" numberOfLines={1}>
                {name}
              </AppText>
              <AppText variant="subhead" tone="secondary" numberOfLines={1}>
                {data?.companyName || ' '}
              </AppText>
            </View>
          </View>
          <View style={[styles.code, { minHeight: side }]}>
            {data?.qrcode ? (
              <QrCode value={data.qrcode} size={side} accessibilityLabel="客户邀请二维码" />
            ) : isFetching ? (
              <LoadingState size="large" />
            ) : !tenantId ? (
              <AppText tone="secondary">暂无关联企业，无法生成客户二维码</AppText>
            ) : (
              <>
                <AppText tone="secondary">{explain(error, '获取二维码失败')}</AppText>
                <Button title="重试" type="secondary" size="small" onPress={() => refetch()} />
              </>
            )}
          </View>
          <AppText variant="subhead" tone="secondary" style={styles.centered}>
            扫一扫二维码，成为我的客户
          </AppText>
        </View>
        <AppText variant="footnote" tone="tertiary" style={styles.centered}>
          对方扫码后确认即可成为你的客户
        </AppText>
      </ScrollView>
    </GroupedScreen>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    page: { padding: spacing.space6, gap: spacing.space4 },
    card: {
      gap: spacing.space6,
      padding: spacing.space6,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
    owner: { flexDirection: 'row', alignItems: 'center', gap: spacing.space3 },
    names: { flex: 1, gap: spacing.space1 },
    code: { alignItems: 'center', justifyContent: 'center', gap: spacing.space3 },
    centered: { textAlign: 'center' },
  });
