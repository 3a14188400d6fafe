import { StyleSheet, View } from 'react-native';
import type { ApprovalCardExtra } from '../../../core/messages/cards';
import { onDeviceClock } from '../../../core/time/beijingTime';
import { AppText, type AppTheme, useThemedStyles } from '../../../ui';
import { useDescription, wordsOf } from '../../../ui/accessibility';
import { palette } from '../../../ui/theme/colors';
import { CardPanel, CardTitle, DetailRow } from './CardPanel';
import { openApproval } from './cardLinks';

/** By the approval's status. The colours are those of the approval pages, in both themes. */
const STATUSES = [
  { label: '待审批', color: '#faad14' },
  { label: '已通过', color: '#52c41a' },
  { label: '已驳回', color: '#f5222d' },
];

export function ApprovalCard({ card }: { card: ApprovalCardExtra }) {
  const styles = useThemedStyles(createStyles);
  const title = card.title || '审批通知';
  const status = STATUSES[card.status ?? -1];
  const rows = Object.entries({
    申请人: card.applicant,
    企业: card.companyName,
    申请时间: onDeviceClock(card.applyTime),
    状态: status && (
      <AppText variant="caption" style={[styles.status, { backgroundColor: status.color }]}>
        {status.label}
      </AppText>
    ),
    审批编号: card.approvalId,
  }).filter(([, value]) => value);
  const described = useDescription(
    rows.map(([label, value]) => `${label}${wordsOf(value)}`).join('，'),
  );
  return (
    <CardPanel accessibilityLabel={title} {...described.of} onPress={() => void openApproval(card)}>
      <View style={styles.header}>
        <AppText variant="subhead" tone="inverse" style={styles.mark}>
          审
        </AppText>
        <CardTitle>{title}</CardTitle>
      </View>
      {rows.length > 0 && (
        <View style={styles.rows} {...described.text}>
          {rows.map(([label, value]) => (
            <DetailRow key={label} label={label} value={value} labelWidth={64} />
          ))}
        </View>
      )}
    </CardPanel>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    header: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2 },
    mark: {
      flexShrink: 0,
      minWidth: 28,
      padding: spacing.space1,
      borderRadius: radii.sm,
      backgroundColor: colors.action.accent,
      fontWeight: '600',
      textAlign: 'center',
    },
    rows: { gap: spacing.space2 },
    status: {
      paddingHorizontal: spacing.space2,
      paddingVertical: 1,
      borderRadius: radii.full,
      fontWeight: '600',
      color: palette.white,
    },
  });
