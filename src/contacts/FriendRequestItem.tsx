import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { onDeviceClock } from '../core/time/beijingTime';
import type { FriendApply } from '../im/people/friendApi';
import { AppText, type AppTheme, Avatar, Button, useAction, useThemedStyles } from '../ui';
import { type Answer, answerApplication, CUSTOMER_GREETING, Status } from './application';

/** The request makes the user a customer of the applicant's company. */
const INVITES_CUSTOMER = 2;

const AVATAR_SIZE = 50;

interface Props {
  request: FriendApply;
  onOpen(): void;
}

export function FriendRequestItem({ request, onOpen }: Props) {
  const styles = useThemedStyles(createStyles);
  const [answered, setAnswered] = useState<Answer>();
  const [choice, setChoice] = useState<Answer>();
  const answer = useAction(
    (status: Answer) => {
      setChoice(status);
      return answerApplication(request.userId, status);
    },
    {
      failureTitle: '操作失败',
      failure: '网络请求失败，请稍后重试',
      // The list says the same a moment later.
      onDone: (_, status) => setAnswered(status),
    },
  );
  const status = answered ?? request.status;
  const { title, message } = describe(request);

  const answerButton = (own: Answer) => (
    <Button
      title={own === Status.accepted ? '同意' : '拒绝'}
      type={own === Status.accepted ? 'primary' : 'secondary'}
      size="small"
      disabled={answer.isBusy && choice !== own}
      loading={answer.isBusy && choice === own}
      onPress={() => answer.run(own)}
    />
  );
  return (
    <View style={styles.item}>
      <View style={styles.row}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={title}
          onPress={onOpen}
          style={({ pressed }) => [styles.person, pressed && styles.pressed]}
        >
          <Avatar source={{ uri: request.avatar }} name={title} size={AVATAR_SIZE} />
          <View style={styles.texts}>
            <AppText variant="bodyMedium" numberOfLines={1}>
              {title}
            </AppText>
            <AppText variant="caption" tone="tertiary">
              {onDeviceClock(request.createdAt)}
            </AppText>
          </View>
        </Pressable>
        {status === Status.waiting && (
          <>
            {answerButton(Status.refused)}
            {answerButton(Status.accepted)}
          </>
        )}
        {status === Status.accepted && <AppText tone="tertiary">已添加</AppText>}
        {status === Status.refused && <AppText tone="tertiary">已拒绝</AppText>}
      </View>
      <AppText variant="subhead" tone="secondary" style={styles.message}>
        {message}
      </AppText>
    </View>
  );
}

function describe(request: FriendApply) {
  const { userId, remark, nickname, message, companyName, customerStatus } = request;
  const name = remark || nickname || userId;
  return customerStatus === INVITES_CUSTOMER
    ? { title: companyName ? `${name}@${companyName}` : name, message: CUSTOMER_GREETING }
    : { title: name, message: message || '请求添加你为好友' };
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    item: { paddingBottom: spacing.space3 },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space2,
      paddingRight: spacing.space4,
    },
    person: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      paddingLeft: spacing.space4,
      paddingVertical: spacing.space2,
      outlineOffset: -2,
    },
    pressed: { backgroundColor: colors.background.selected },
    texts: { flex: 1 },
    // In line with the name. A greeting has room for all that it may say.
    message: {
      marginLeft: spacing.space4 + AVATAR_SIZE + spacing.space3,
      marginRight: spacing.space4,
    },
  });
