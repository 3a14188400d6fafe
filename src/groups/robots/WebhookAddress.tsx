import { StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, Button, SettingsSection, useThemedStyles } from '../../ui';
import { copyWithToast } from '../../ui/overlays/copyWithToast';
import { fontFamilies } from '../../ui/theme/theme';
import { sampleCommand, webhookUrl } from './webhookApi';

export function WebhookAddress({ token }: { token: string }) {
  const styles = useThemedStyles(createStyles);
  const url = webhookUrl(token);
  const copyButton = (what: string, text: string) => (
    <Button
      type="secondary"
      title={`复制 ${what}`}
      containerStyle={styles.button}
      onPress={() => copyWithToast(text, `${what} 已复制`)}
    />
  );
  return (
    <SettingsSection>
      <View style={styles.card}>
        <AppText variant="subhead">Webhook URL</AppText>
        <AppText selectable variant="footnote" tone="secondary" style={styles.url}>
          {url}
        </AppText>
        <View style={styles.buttons}>
          {copyButton('URL', url)}
          {copyButton('cURL', sampleCommand(url))}
        </View>
      </View>
    </SettingsSection>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    card: { gap: spacing.space3, padding: spacing.space4 },
    url: {
      padding: spacing.space3,
      borderWidth: 1,
      borderColor: colors.border.default,
      borderRadius: radii.md,
      backgroundColor: colors.background.subtle,
      fontFamily: fontFamilies.code,
    },
    buttons: { flexDirection: 'row', gap: spacing.space3 },
    button: { flex: 1 },
  });
