import { skipToken, useQuery } from '@tanstack/react-query';
import { ScrollView, StyleSheet } from 'react-native';
import { useAuthStore } from '../../auth/authStore';
import { customerApi } from '../../im/organizations/customerApi';
import { CodeCard } from '../../people/CodeCard';
import { AppText, type AppTheme, GroupedScreen, useThemedStyles } from '../../ui';

export function CustomerInviteQrScreen() {
  const styles = useThemedStyles(createStyles);
  const tenantId = useAuthStore(state => state.workspace.tenantId);
  const query = useQuery({
    queryKey: ['customerQrcode', tenantId],
    queryFn: tenantId ? () => customerApi.getCustomerQrcode(tenantId) : skipToken,
  });

  return (
    <GroupedScreen safeArea={false}>
      <ScrollView contentContainerStyle={styles.page}>
        <CodeCard
          query={query}
          label="客户邀请二维码"
          detail={query.data?.companyName || ' '}
          hint="扫一扫二维码，成为我的客户"
          obstacle={tenantId ? undefined : '暂无关联企业，无法生成客户二维码'}
        />
        <AppText variant="footnote" tone="tertiary" style={styles.centered}>
          对方扫码后确认即可成为你的客户
        </AppText>
      </ScrollView>
    </GroupedScreen>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    page: { padding: spacing.space6, gap: spacing.space4 },
    centered: { textAlign: 'center' },
  });
