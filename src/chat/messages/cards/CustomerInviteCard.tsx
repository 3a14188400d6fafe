import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { isOwnId } from '../../../auth/ownUser';
import type { CustomerInviteCardExtra } from '../../../core/messages/cards';
import { customerApi } from '../../../im/organizations/customerApi';
import { showAlert } from '../../../platform/dialogs/alert';
import { AppText, type AppTheme, Button, useAction, useThemedStyles } from '../../../ui';
import { CardPanel, CardPerson } from './CardPanel';

export function CustomerInviteCard({ card }: { card: CustomerInviteCardExtra }) {
  const styles = useThemedStyles(createStyles);
  const { inviterId, inviterNickname, companyName, orgId } = card;
  const [isAnswered, setIsAnswered] = useState(false);
  const answered = (title: string, text: string) => ({
    failureTitle: '操作失败',
    failure: '请重试',
    onDone() {
      setIsAnswered(true);
      showAlert(title, text);
    },
  });
  const accept = useAction(
    customerApi.acceptCustomerInvite,
    answered('成功', '你已成为对方的客户'),
  );
  const reject = useAction(
    customerApi.rejectCustomerInvite,
    answered('已拒绝', '已忽略该客户邀请'),
  );
  const answer = ({ run }: Pick<typeof accept, 'run'>) => {
    if (!inviterId || !orgId) return showAlert('提示', '邀请信息不完整');
    // Whoever has sent the card sees the same one.
    if (isOwnId(inviterId)) return showAlert('提示', '这是你发出的邀请，由对方选择是否同意');
    return run(inviterId, orgId);
  };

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
        {isAnswered ? (
          <AppText variant="subhead" tone="tertiary">
            已处理
          </AppText>
        ) : (
          <>
            <Button
              title="拒绝"
              type="outline"
              containerStyle={styles.button}
              size="small"
              loading={reject.isBusy}
              disabled={accept.isBusy}
              onPress={() => answer(reject)}
            />
            <Button
              title="同意"
              containerStyle={[styles.button, !reject.isBusy && styles.accept]}
              size="small"
              loading={accept.isBusy}
              disabled={reject.isBusy}
              onPress={() => answer(accept)}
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
