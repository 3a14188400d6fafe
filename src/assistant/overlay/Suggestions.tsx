/** The column of toasts, with what can be done to all of them and how far an analysis has come. */
import { StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, TextButton, useThemedStyles } from '../../ui';
import { Said } from '../../ui/accessibility';
import { isSettled, runsInBulk } from '../actions/action';
import { cancelAll, useAIAssistantStore } from '../store';
import { AIAssistantToastCard } from './AIAssistantToastCard';
import { pressExecuteAll } from './buttons';
import { floatingCard } from './looks';
import { type Frame, MARGIN } from './placement';

const WIDTH = 360;
/** Suggestions stay until they are answered, so the way back must not lie under them. */
const BELOW_HEADER = 60;

export function Suggestions({ frame }: { frame: Frame }) {
  const styles = useThemedStyles(createStyles);
  const { toasts, actions, progress, analyzing, executingAll } = useAIAssistantStore();
  const remaining = actions.filter(action => !isSettled(action));
  const hasBulk = remaining.some(runsInBulk);
  const found = hasBulk
    ? `检测到 ${remaining.length} 条 AI 操作建议`
    : `检测到 ${remaining.length} 条需逐条确认的操作`;
  const isBusy = analyzing || executingAll;
  const place = {
    top: frame.insets.top + BELOW_HEADER,
    width: Math.min(WIDTH, frame.width - 2 * MARGIN),
  };
  return (
    <View aria-live="polite" style={[styles.column, place]}>
      {toasts.map(toast => (
        <AIAssistantToastCard
          key={toast.id}
          toast={toast}
          action={actions.find(({ operationId }) => operationId === toast.operationId)}
        />
      ))}
      {remaining.length > 0 && (
        <View style={styles.bar}>
          <AppText variant="footnote" tone="secondary" style={styles.count}>
            {found}
          </AppText>
          <Said words={found} />
          <TextButton title="全部执行" disabled={isBusy || !hasBulk} onPress={pressExecuteAll} />
          <TextButton title="全部取消" disabled={isBusy} onPress={cancelAll} />
        </View>
      )}
      {analyzing && progress.length > 0 && (
        <View style={styles.progress}>
          {progress.map(({ phase, message }, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: after a new ticket the same steps come again
            <AppText key={phase + index} variant="footnote" tone="secondary" numberOfLines={1}>
              • {message}
            </AppText>
          ))}
        </View>
      )}
    </View>
  );
}

function createStyles(theme: AppTheme) {
  const { spacing } = theme;
  return StyleSheet.create({
    column: { position: 'absolute', right: MARGIN, gap: spacing.space2, pointerEvents: 'box-none' },
    bar: {
      ...floatingCard(theme),
      flexDirection: 'row',
      alignItems: 'center',
      paddingLeft: spacing.space3,
      paddingRight: spacing.space1,
    },
    count: { flex: 1 },
    progress: { ...floatingCard(theme), gap: spacing.space1, padding: spacing.space3 },
  });
}
