/** One message: the sender's picture, the bubble, and what became of it. */
import { memo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useCsStore } from '../../../im/customerService/csStore';
import { csBubbleSpeakerLabel } from '../../../im/customerService/speakers';
import { isWebhookRobot } from '../../../im/people/bots';
import { device } from '../../../platform/system/device';
import { AppText, type AppTheme, Avatar, useThemedStyles } from '../../../ui';
import { pressOnSpace } from '../../../ui/keysAndMouse';
import { resolveRiskWarning } from '../../antiFraud/riskWarning';
import type { DisplayMessage } from '../../displayMessage';
import { SelectionMark } from '../../SelectionMark';
import { viewOf } from '../views';
import { BubbleFrame, type BubbleFrameProps } from './BubbleFrame';
import { MessageStatus } from './MessageStatus';
import { useSender } from './sender';

/** What all bubbles of a conversation share. */
export interface BubbleContext extends Omit<BubbleFrameProps, 'message' | 'isHighlighted'> {
  currentUserAvatar?: string;
  currentUserName?: string;
  /** The other person, in a one-to-one chat. */
  targetName?: string;
  /** Set in a group. */
  groupId?: string;
  /** The picture of somebody else was tapped. */
  onAvatarPress?(message: DisplayMessage): void;
  /** The mark of an own message that could not be sent was tapped. */
  onRetry?(message: DisplayMessage): void;
}

interface Props extends BubbleContext, BubbleFrameProps {
  /** Stands close to the bubble above. */
  continuesRun: boolean;
  isSelected: boolean;
}

export const ChatBubble = memo(function ChatBubble(props: Props) {
  const { message, groupId, isMultiSelectMode = false, isSelected, onAvatarPress } = props;
  const styles = useThemedStyles(createStyles);
  const sender = useSender(message, groupId);
  const isService = useCsStore(({ isCsPeer }) => isCsPeer(message.senderId));
  const selectedGround = isMultiSelectMode && isSelected && styles.selectedRow;
  const selectButton = isMultiSelectMode && (
    <SelectButton
      isOwn={message.isMe}
      isSelected={isSelected}
      onPress={() => props.onToggleSelect?.(message.id)}
    />
  );
  if (viewOf(message).isCentred) {
    return (
      <View style={[styles.row, selectedGround]}>
        {selectButton}
        <View style={styles.centre}>
          <BubbleFrame {...props} />
        </View>
      </View>
    );
  }

  const { isMe, extra } = message;
  const hasProfile = !isMe && !isWebhookRobot(message.senderId);
  const isInGroup = groupId !== undefined;
  // In the talk with customer service, people and the system speak through one account.
  const csSpeaker = isService ? csBubbleSpeakerLabel(extra) : '';
  const speaker = isInGroup ? sender.name : csSpeaker;
  const warning = resolveRiskWarning(message);
  const picture = (
    <Picture
      {...(isMe
        ? { avatar: props.currentUserAvatar, name: props.currentUserName || '我' }
        : { ...sender, name: sender.name || (isInGroup ? '' : (props.targetName ?? '')) })}
      onPress={onAvatarPress && hasProfile ? () => onAvatarPress(message) : undefined}
    />
  );
  return (
    <View
      role="group"
      aria-label={isMe ? '我' : sender.name || props.targetName}
      style={[
        styles.row,
        isMe && styles.ownRow,
        props.continuesRun && styles.closeRow,
        selectedGround,
      ]}
    >
      {selectButton}
      {!isMe && picture}
      <View style={[styles.column, isMe && styles.ownColumn]}>
        {!isMe && speaker !== '' && (
          <AppText variant="caption" tone="tertiary" numberOfLines={1}>
            {speaker}
          </AppText>
        )}
        <BubbleFrame {...props} />
        {extra?.isAi && device.os === 'android' && (
          <AppText variant="caption" tone="tertiary">
            由AI生成
          </AppText>
        )}
        {warning !== null && (
          <AppText variant="caption" tone="danger" style={styles.warning}>
            {warning}
          </AppText>
        )}
        {isMe && !isMultiSelectMode && (
          <MessageStatus key={message.id} message={message} onRetry={props.onRetry} />
        )}
      </View>
      {isMe && picture}
    </View>
  );
});

function Picture(props: { avatar?: string; name: string; onPress?(): void }) {
  const picture = <Avatar source={{ uri: props.avatar }} name={props.name} />;
  if (!props.onPress) return picture;
  return (
    <Pressable accessibilityRole="button" accessibilityLabel={props.name} onPress={props.onPress}>
      {picture}
    </Pressable>
  );
}

function SelectButton({
  isOwn,
  isSelected,
  onPress,
}: {
  isOwn: boolean;
  isSelected: boolean;
  onPress(): void;
}) {
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel="选择消息"
      aria-checked={isSelected}
      hitSlop={8}
      onPress={onPress}
      {...pressOnSpace(onPress)}
      style={[styles.select, isOwn && styles.ownSelect]}
    >
      <SelectionMark isSelected={isSelected} />
    </Pressable>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      gap: spacing.space2,
      paddingHorizontal: spacing.space3,
      paddingVertical: spacing.space2,
    },
    ownRow: { justifyContent: 'flex-end' },
    closeRow: { paddingTop: 0 },
    selectedRow: { backgroundColor: colors.background.accentSoft },
    column: { flexShrink: 1, maxWidth: '76%', alignItems: 'flex-start', gap: spacing.space1 },
    centre: { flex: 1 },
    ownColumn: { alignItems: 'flex-end' },
    warning: {
      paddingHorizontal: spacing.space2,
      paddingVertical: spacing.space1,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.status.danger,
      borderRadius: radii.sm,
      backgroundColor: colors.status.dangerSoft,
    },
    // At the left edge, in one line with the marks of the others' messages.
    ownSelect: { marginRight: 'auto' },
    select: { alignSelf: 'flex-start', marginTop: 11, borderRadius: radii.full },
  });
