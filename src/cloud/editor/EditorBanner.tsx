import { StyleSheet, View } from 'react-native';
import {
  AppText,
  type AppTheme,
  Button,
  confirm,
  IconButton,
  useAppTheme,
  useThemedStyles,
} from '../../ui';
import { Icon, type IconName } from '../../ui/icons/Icon';

interface Props {
  icon: IconName;
  text: string;
  action: string;
  isWarning?: boolean;
  isBusy?: boolean;
  onAction(): void;
  onDismiss?(): void;
}

/** Something about the document that waits for a decision. */
export function EditorBanner({
  icon,
  text,
  action,
  isWarning,
  isBusy,
  onAction,
  onDismiss,
}: Props) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const color = isWarning ? colors.status.warning : colors.action.accent;
  /** A cross looks as if it only put the banner away. */
  const askToDismiss = async () => {
    const answers = { confirmText: '丢弃', danger: true };
    if (await confirm('丢弃草稿？', '草稿中未保存的内容将无法恢复。', answers)) onDismiss?.();
  };
  return (
    <View style={[styles.banner, isWarning && styles.warning]}>
      <Icon name={icon} size={20} color={color} />
      <AppText role="alert" variant="subhead" style={styles.text}>
        {text}
      </AppText>
      <Button
        title={action}
        type="ghost"
        size="small"
        loading={isBusy}
        textStyle={[styles.action, { color }]}
        onPress={onAction}
      />
      {onDismiss && (
        <IconButton icon="close" size={20} accessibilityLabel="丢弃草稿" onPress={askToDismiss} />
      )}
    </View>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    banner: {
      flexDirection: 'row',
      alignItems: 'center',
      paddingLeft: spacing.space4,
      paddingRight: spacing.space1,
      backgroundColor: colors.background.accentSoft,
    },
    warning: { backgroundColor: colors.status.warningSoft },
    text: { flex: 1, marginLeft: spacing.space2 },
    action: { fontWeight: '600' },
  });
