import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useAuthStore } from '../auth/authStore';
import { explain } from '../core/errors';
import { AppText, type AppTheme, Avatar, Button, LoadingState, useThemedStyles } from '../ui';
import { QrCode } from '../ui/QrCode';

/** In a wide window the app is narrower than the window. */
const LARGEST_CODE = 250;

interface Props {
  /** What the server made for the user. */
  query: {
    data?: { qrcode: string; userNickname: string; userAvatar: string };
    error: unknown;
    isFetching: boolean;
    refetch(): unknown;
  };
  /** Names the code for screen readers. */
  label: string;
  /** Below the name. */
  detail: string;
  /** Below the code. */
  hint: string;
  /** Why there can't be a code. */
  obstacle?: string;
}

/** The user with a code of theirs, for somebody else to scan. */
export function CodeCard({ query, label, detail, hint, obstacle }: Props) {
  const styles = useThemedStyles(createStyles);
  const user = useAuthStore(state => state.user);
  const side = Math.min(useWindowDimensions().width - 160, LARGEST_CODE);
  const { data, error, isFetching, refetch } = query;
  const name = data?.userNickname || user?.nickname || user?.name || '用户';

  return (
    <View style={styles.card}>
      <View style={styles.owner}>
        <Avatar source={{ uri: data?.userAvatar || user?.avatar }} name={name} size={56} />
        <View style={styles.names}>
          <AppText variant="headline" numberOfLines={1}>
            {name}
          </AppText>
          <AppText variant="subhead" tone="secondary">
            {detail}
          </AppText>
        </View>
      </View>
      <View style={[styles.code, { minHeight: side }]}>
        {data?.qrcode ? (
          <QrCode value={data.qrcode} size={side} accessibilityLabel={label} />
        ) : isFetching ? (
          <LoadingState size="large" />
        ) : (
          <>
            <AppText tone="secondary">{obstacle || explain(error, '获取二维码失败')}</AppText>
            {!obstacle && (
              <Button title="重试" type="secondary" size="small" onPress={() => refetch()} />
            )}
          </>
        )}
      </View>
      <AppText variant="subhead" tone="secondary" style={styles.hint}>
        {hint}
      </AppText>
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    card: {
      gap: spacing.space6,
      padding: spacing.space6,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
    owner: { flexDirection: 'row', alignItems: 'center', gap: spacing.space3 },
    names: { flex: 1, gap: spacing.space1 },
    code: { alignItems: 'center', justifyContent: 'center', gap: spacing.space3 },
    hint: { textAlign: 'center' },
  });
