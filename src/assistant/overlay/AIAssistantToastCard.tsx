import { useEffect } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { afterShownFor } from '../../core/device/foreground';
import { AppText, type AppTheme, Button, IconButton, useThemedStyles } from '../../ui';
import { type AssistantAction, hasWaitingDraft, isSettled } from '../actions/action';
import { ACTION_KIND_LOOKS } from '../actions/kinds';
import { type AssistantToast, dismissToast, openToastDetail } from '../store';
import { pressToastButton, toastLabel, toastLifetime } from './buttons';
import { floatingCard, Tile } from './looks';

/** One suggestion, which follows its action, or a plain message. */
export function AIAssistantToastCard({
  toast,
  action,
}: {
  toast: AssistantToast;
  action?: AssistantAction;
}) {
  const styles = useThemedStyles(createStyles);
  const { id, kind, title, description } = toast;
  const lifetime = toastLifetime(action);
  useEffect(() => {
    if (lifetime === undefined) return;
    // An answer can take two minutes, and meanwhile people look elsewhere.
    return afterShownFor(lifetime, () => dismissToast(id));
  }, [id, lifetime]);

  const isWaiting = action !== undefined && hasWaitingDraft(action);
  return (
    <View role="group" aria-label={title} style={styles.card}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`查看操作详情：${title}`}
        onPress={() => openToastDetail(toast)}
        style={styles.subject}
      >
        <Tile {...ACTION_KIND_LOOKS[kind]} size={32} />
        <View style={styles.texts}>
          <AppText variant="callout" numberOfLines={1}>
            {title}
          </AppText>
          <AppText
            variant="caption"
            tone={action?.errorMessage ? 'danger' : 'tertiary'}
            numberOfLines={action ? 1 : 3}
          >
            {action?.errorMessage ?? action?.result?.summary ?? description}
          </AppText>
        </View>
      </Pressable>
      <Button
        title={toastLabel(action)}
        type={action && (isWaiting || !isSettled(action)) ? 'primary' : 'secondary'}
        size="small"
        disabled={action?.status === 'executing'}
        onPress={() => pressToastButton(toast, action)}
      />
      {isWaiting && (
        <IconButton
          icon="close"
          size={20}
          accessibilityLabel="关闭"
          onPress={() => dismissToast(id)}
        />
      )}
    </View>
  );
}

function createStyles(theme: AppTheme) {
  const { spacing } = theme;
  return StyleSheet.create({
    card: {
      ...floatingCard(theme),
      flexDirection: 'row',
      alignItems: 'center',
      paddingRight: spacing.space2,
    },
    subject: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      paddingVertical: spacing.space2,
      paddingHorizontal: spacing.space3,
    },
    texts: { flex: 1 },
  });
}
