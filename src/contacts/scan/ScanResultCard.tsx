import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { navigateToWebView } from '../../core/navigation/navigation';
import { showAlert } from '../../platform/dialogs/alert';
import { clipboard } from '../../platform/sharing/clipboard';
import { openUrl } from '../../platform/sharing/openUrl';
import { AppText, type AppTheme, Button, showToast, useThemedStyles } from '../../ui';
import { Said } from '../../ui/accessibility';
import type { ExternalContent } from './scanned';

const LABELS = { url: '网页链接', tel: '电话号码', text: '文本内容' };
/** Milliseconds that the button says "已复制". */
const COPIED = 1500;

/** A text that is none of the app's own codes. */
export function ScanResultCard(props: { result: ExternalContent; onScanAgain(): void }) {
  const { result, onScanAgain } = props;
  const styles = useThemedStyles(createStyles);
  const [copies, setCopies] = useState(0);
  useEffect(() => {
    if (copies === 0) return;
    const timer = setTimeout(() => setCopies(0), COPIED);
    return () => clearTimeout(timer);
  }, [copies]);

  const copy = () =>
    clipboard.setText(result.content).then(
      () => setCopies(count => count + 1),
      () => showToast('复制失败'),
    );
  const copyLabel = result.kind === 'url' ? '复制链接' : '复制';

  return (
    <SafeAreaView edges={['bottom']} style={styles.sheet}>
      <View aria-live="polite" style={styles.content}>
        <AppText variant="footnote" tone="tertiary">
          {LABELS[result.kind]}
        </AppText>
        <AppText numberOfLines={6}>{result.content}</AppText>
        <Said words={`${LABELS[result.kind]}，${result.content}`} />
        {result.kind === 'url' && !result.isHttps && (
          <AppText variant="footnote" tone="danger">
            该链接使用 HTTP 非加密协议，请谨慎访问
          </AppText>
        )}
        <View style={styles.buttons}>
          <Button
            title={copies > 0 ? '已复制' : copyLabel}
            type={result.kind === 'text' ? 'primary' : 'secondary'}
            containerStyle={styles.button}
            onPress={copy}
          />
          {result.kind === 'url' && (
            <Button
              title="打开链接"
              containerStyle={styles.button}
              onPress={() => navigateToWebView(result.content, result.host)}
            />
          )}
          {result.kind === 'tel' && (
            <Button
              title="呼叫"
              containerStyle={styles.button}
              onPress={() => dial(result.telUri)}
            />
          )}
        </View>
        <Button title="重新扫描" type="ghost" onPress={onScanAgain} />
      </View>
    </SafeAreaView>
  );
}

const dial = (telUri: string) =>
  openUrl(telUri).catch(() => showAlert('无法拨号', '无法拨打电话，请重试'));

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    sheet: {
      borderTopLeftRadius: radii.xl,
      borderTopRightRadius: radii.xl,
      backgroundColor: colors.surface.primary,
    },
    content: { gap: spacing.space2, padding: spacing.space6, paddingBottom: spacing.space3 },
    buttons: { flexDirection: 'row', gap: spacing.space3, marginTop: spacing.space3 },
    button: { flex: 1 },
  });
