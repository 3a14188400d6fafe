import { StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, useThemedStyles } from '../../ui';

export function AntiFraudBanner() {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.strip}>
      <AppText variant="caption" numberOfLines={2} style={styles.text}>
        谨防转账诈骗：勿向陌生人透露验证码、银行卡号或付款码
      </AppText>
    </View>
  );
}

const createStyles = ({ colors: { status }, spacing }: AppTheme) =>
  StyleSheet.create({
    strip: {
      paddingHorizontal: spacing.space4,
      paddingVertical: spacing.space2,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: status.warning,
      backgroundColor: status.warningSoft,
    },
    text: { color: status.warning },
  });
