import { StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, Button, FormColumn, useAppTheme, useThemedStyles } from '../../ui';
import { Icon } from '../../ui/icons/Icon';

export function CompanyCreated({ name, onDone }: { name: string; onDone(): void }) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  return (
    <FormColumn>
      <View style={styles.head}>
        <Icon name="check-circle" size={64} color={colors.status.success} />
        <AppText variant="title1">企业开通成功</AppText>
        <AppText variant="subhead" tone="secondary" style={styles.centered}>
          企业服务已开通，可继续使用企业应用和协作能力。
        </AppText>
      </View>
      <View style={styles.row}>
        <AppText tone="secondary">企业名称</AppText>
        <AppText variant="bodyMedium" numberOfLines={2} style={styles.name}>
          {name}
        </AppText>
      </View>
      <Button title="返回企业列表" size="large" onPress={onDone} />
    </FormColumn>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    head: { alignItems: 'center', gap: spacing.space2, paddingVertical: spacing.space6 },
    centered: { textAlign: 'center' },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space4,
      padding: spacing.space4,
      borderRadius: radii.lg,
      backgroundColor: colors.background.subtle,
    },
    name: { flex: 1, textAlign: 'right' },
  });
