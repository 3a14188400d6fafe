import { useMutation } from '@tanstack/react-query';
import { StyleSheet, View } from 'react-native';
import { explain } from '../../../core/errors';
import type { CustomerInviteCardExtra } from '../../../core/messages/cards';
import { customerApi } from '../../../im/organizations/customerApi';
import { showAlert } from '../../../platform/screen/alert';
import { AppText, type AppTheme, Button, useThemedStyles } from '../../../ui';
import { CardPanel, CardPerson } from './CardPanel';

export function CustomerInviteCard({ card }: { card: CustomerInviteCardExtra }) {
  const styles = useThemedStyles(createStyles);
  const { inviterId, inviterNickname, companyName, orgId } = card;
  const answering = useMutation({
    mutationFn: (answer: 'accept' | 'reject') =>
      answer === 'accept'
        ? customerApi.acceptCustomerInvite(inviterId, orgId)
        : customerApi.rejectCustomerInvite(inviterId, orgId),
    onSuccess: (_, answer) =>
      answer === 'accept'
        ? showAlert('成功', '你已成为对方的客户')
        : showAlert('已拒绝', '已忽略该客户邀请'),
    onError: error => showAlert('操作失败', explain(error, '请重试')),
  });
  const buttonFor = (answer: 'accept' | 'reject') => ({
    size: 'small' as const,
    loading: answering.isPending && answering.variables === answer,
    disabled: answering.isPending && answering.variables !== answer,
    onPress: () =>
      inviterId && orgId ? answering.mutate(answer) : showAlert('提示', '邀请信息不完整'),
  });

  return (
    <CardPanel>
      <CardPerson
        avatar={card.inviterAvatar}
        name={inviterNickname}
        title={inviterNickname || '对方'}
      >
        {companyName !== '' && (
          <AppText variant="footnote" numberOfLines={1} style={styles.company}>
            {companyName}
          </AppText>
        )}
      </CardPerson>
      <AppText variant="subhead" tone="secondary">
        邀请您成为客户
      </AppText>
      <View style={styles.answers}>
        {answering.isSuccess ? (
          <AppText variant="subhead" tone="tertiary">
            已处理
          </AppText>
        ) : (
          <>
            <Button
              title="拒绝"
              type="outline"
              containerStyle={styles.button}
              {...buttonFor('reject')}
            />
            <Button
              title="同意"
              containerStyle={[styles.button, !buttonFor('accept').disabled && styles.accept]}
              {...buttonFor('accept')}
            />
          </>
        )}
      </View>
    </CardPanel>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    company: { color: colors.action.accent },
    answers: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.space2,
      minHeight: 44,
    },
    button: { flex: 1 },
    accept: { backgroundColor: colors.action.accent },
  });
