import { ScrollView, StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, Button, IconButton, useThemedStyles } from '../../ui';
import { Backdrop, Overlay } from '../../ui/overlays/Overlay';
import type { AssistantDetail } from '../actions/detail';
import { ACTION_KIND_LOOKS } from '../actions/kinds';
import { closeDetail, useAIAssistantStore } from '../store';
import { detailLabel, pressDetailButton } from './buttons';
import { Tile } from './looks';

const CLOSE = '关闭操作详情';

/** All of a suggestion or a message, of which the toast shows a line. */
export function AIAssistantDetailModal({
  detail,
  busy,
}: {
  detail: AssistantDetail;
  busy: boolean;
}) {
  const styles = useThemedStyles(createStyles);
  const { kind, title, body, fields } = detail;
  const action = useAIAssistantStore(({ actions }) =>
    actions.find(({ operationId }) => operationId === detail.operationId),
  );
  return (
    <Overlay visible title={title} onClose={closeDetail} style={styles.layer}>
      <View accessibilityViewIsModal style={styles.card}>
        <View style={styles.close}>
          <IconButton icon="close" size={20} accessibilityLabel={CLOSE} onPress={closeDetail} />
        </View>
        <View style={styles.heading}>
          <Tile {...ACTION_KIND_LOOKS[kind]} size={48} isRound />
          <AppText variant="headline" numberOfLines={3} style={styles.title}>
            {title}
          </AppText>
        </View>
        <ScrollView contentContainerStyle={styles.content}>
          {!!body && (
            <AppText variant="callout" tone="secondary" selectable>
              {body}
            </AppText>
          )}
          {fields.length > 0 && (
            <View style={styles.fields}>
              {fields.map(({ label, value }) => (
                <View key={label + value} style={styles.field}>
                  <AppText variant="subhead" tone="tertiary" style={styles.label}>
                    {label}
                  </AppText>
                  <AppText variant="subhead" selectable style={styles.value}>
                    {value}
                  </AppText>
                </View>
              ))}
            </View>
          )}
        </ScrollView>
        {!!action?.errorMessage && (
          <AppText role="alert" variant="footnote" tone="danger">
            {action.errorMessage}
          </AppText>
        )}
        <Button
          title={detailLabel(action)}
          disabled={busy || action?.status === 'executing'}
          onPress={() => pressDetailButton(action)}
        />
      </View>
      <Backdrop label={CLOSE} onPress={closeDetail} />
    </Overlay>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    layer: { alignItems: 'center', justifyContent: 'center', padding: spacing.space4 },
    card: {
      zIndex: 1,
      width: '100%',
      maxWidth: 420,
      maxHeight: '78%',
      gap: spacing.space4,
      padding: spacing.space5,
      borderRadius: radii.xl,
      backgroundColor: colors.surface.primary,
    },
    close: { position: 'absolute', top: spacing.space1, right: spacing.space1, zIndex: 1 },
    heading: { alignItems: 'center', gap: spacing.space3 },
    title: { textAlign: 'center' },
    content: { gap: spacing.space3 },
    fields: {
      gap: spacing.space2,
      paddingTop: spacing.space3,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.border.default,
    },
    field: { flexDirection: 'row' },
    label: { width: 76 },
    value: { flex: 1 },
  });
