/**
 * A sheet that is a route of its own, so that it stays beneath the screens it leads to. Not the
 * kit's: an iPhone presents one thing at a time, and that would come and go together with a route.
 */
import { useNavigation } from '@react-navigation/native';
import { Pressable, StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { AppText, type AppTheme, ListRow, useDismiss, useThemedStyles } from '../../ui';
import { subheading } from '../../ui/accessibility';
import { Icon } from '../../ui/icons/Icon';

export function AddCustomerScreen() {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  useDismiss(true, () => navigation.goBack());
  return (
    <View style={styles.layer}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="关闭添加客户"
        style={styles.backdrop}
        onPress={() => navigation.goBack()}
      />
      <SafeAreaView edges={['bottom']} style={styles.sheet}>
        <AppText variant="headline" {...subheading} style={styles.title}>
          添加客户
        </AppText>
        <ListRow
          title="添加新客户"
          subtitle="搜索手机号/澄语号并邀请"
          leading={<Icon name="account-search-outline" />}
          onPress={() => navigation.navigate('AddFriend', { inviteAsCustomer: true })}
        />
        <ListRow
          title="客户邀请二维码"
          subtitle="展示二维码，对方扫码成为客户"
          leading={<Icon name="qrcode" />}
          onPress={() => navigation.navigate('CustomerInviteQr')}
        />
        <ListRow
          title="发送客户邀请"
          subtitle="多选好友发送客户邀请卡片"
          leading={<Icon name="send-outline" />}
          onPress={() => navigation.navigate('SendCustomerInvite')}
        />
      </SafeAreaView>
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    layer: { flex: 1, backgroundColor: colors.overlay.default },
    backdrop: { flex: 1, outlineOffset: -2 },
    sheet: {
      paddingBottom: spacing.space4,
      borderTopLeftRadius: radii.xl,
      borderTopRightRadius: radii.xl,
      backgroundColor: colors.surface.primary,
    },
    title: { padding: spacing.space4 },
  });
