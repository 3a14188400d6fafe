import { Pressable, StyleSheet, View } from 'react-native';
import { canRequestHandoff, csStatusLabel, isCsClosed } from '../../im/customerService/csApi';
import { useCsStore } from '../../im/customerService/csStore';
import { AppText, type AppTheme, showToast, useAction, useThemedStyles } from '../../ui';

/** How the user's talk with customer service stands. Shows only in the conversation with it. */
export function CsStatusBar({ conversationId }: { conversationId: string }) {
  const styles = useThemedStyles(createStyles);
  const { sessionId, status, botUsername, agentName, handoff, close } = useCsStore();
  // What came of it shows in the status.
  const { run, isBusy } = useAction(
    async (request: () => Promise<boolean>) => {
      if (!(await request())) throw new Error('Customer service did not act');
    },
    { failure: '操作失败，请重试', onFailure: sentence => showToast(sentence) },
  );
  if (botUsername !== conversationId || sessionId === null || status === null) return null;

  const isClosed = isCsClosed(status);
  return (
    <View style={[styles.bar, isClosed && styles.closed]}>
      <AppText variant="footnote" tone="secondary" numberOfLines={1} style={styles.label}>
        {csStatusLabel(status, agentName)}
      </AppText>
      {canRequestHandoff(status) && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="转人工"
          disabled={isBusy}
          onPress={() => run(handoff)}
          hitSlop={8}
          style={[styles.pill, isBusy && styles.busy]}
        >
          <AppText variant="footnote" tone="inverse">
            {isBusy ? '正在接入…' : '转人工'}
          </AppText>
        </Pressable>
      )}
      {!isClosed && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="结束会话"
          disabled={isBusy}
          onPress={() => run(close)}
          hitSlop={8}
          style={isBusy && styles.busy}
        >
          <AppText variant="footnote" tone="secondary">
            结束会话
          </AppText>
        </Pressable>
      )}
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      minHeight: 44,
      paddingHorizontal: spacing.space4,
      backgroundColor: colors.background.accentSoft,
    },
    closed: { opacity: 0.7 },
    label: { flex: 1 },
    pill: {
      paddingHorizontal: spacing.space3,
      paddingVertical: spacing.space1,
      borderRadius: radii.full,
      backgroundColor: colors.action.accent,
    },
    busy: { opacity: 0.5 },
  });
