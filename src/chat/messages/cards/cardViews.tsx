/** Which card a message draws, where it stands, and what a tap on it opens. */
import type { ComponentType } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  parseProduct,
  readApprovalCard,
  readCheckinCard,
  readCustomerInviteCard,
  readNoticeCard,
  readPersonalCard,
  readProductCard,
  readRatingCard,
  readReminderCard,
  readScheduleCard,
} from '../../../core/messages/cards';
import { CustomMsgType } from '../../../core/messages/kinds';
import type { Fields } from '../../../core/read';
import { AppText } from '../../../ui';
import type { DisplayMessage } from '../../displayMessage';
import { useRoom } from '../../roomContext';
import type { MessageView, MessageViewProps } from '../messageView';
import { ApprovalCard } from './ApprovalCard';
import { CallResultMessage } from './CallResultMessage';
import { CARD_WIDTH } from './CardPanel';
import { CheckinCard } from './CheckinCard';
import { CsEvaluateCard } from './CsEvaluateCard';
import { CustomerInviteCard } from './CustomerInviteCard';
import { callAgain, openPerson, openReminded, openSchedule } from './cardTaps';
import { postCardAction } from './interactive/cardActions';
import { FeishuCard } from './interactive/FeishuCard';
import { readCard } from './interactive/readCard';
import { InviteCard, OfficialNoticeCard } from './NoticeCard';
import { PersonalCardMessage } from './PersonalCardMessage';
import { ProductCard } from './ProductCard';
import { ReminderCard } from './ReminderCard';
import { MeetingCard, ScheduleCard } from './ScheduleCard';

/** The cards of custom messages, by their `CustomMsgType`. */
export const CARDS: Partial<Record<number, MessageView>> = {
  [CustomMsgType.APPROVAL_CARD]: centred(ApprovalCard, readApprovalCard),
  [CustomMsgType.CHECKIN_CARD]: centred(CheckinCard, readCheckinCard),
  [CustomMsgType.OFFICIAL_NOTICE]: centred(OfficialNoticeCard, readNoticeCard),
  [CustomMsgType.REMINDER_CARD]: centred(ReminderCard, readReminderCard, openReminded),
  [CustomMsgType.INVITE_CARD]: centred(InviteCard, readNoticeCard),
  [CustomMsgType.CALL_RESULT]: { Content: CallResult, frame: 'bubble', onPress: callAgain },
  [CustomMsgType.PRODUCT_CARD]: centred(ProductCard, readProductCard),
  [CustomMsgType.CUSTOMER_INVITE_CARD]: centred(CustomerInviteCard, readCustomerInviteCard),
  [CustomMsgType.SCHEDULE_CARD]: centred(ScheduleCard, readEvent, openSchedule),
  [CustomMsgType.MEETING_CARD]: centred(MeetingCard, readEvent, openSchedule),
  [CustomMsgType.CS_EVALUATE_CARD]: centred(CsEvaluateCard, readRatingCard),
  [CustomMsgType.PERSONAL_CARD]: { Content: PersonalCard, frame: 'bare', onPress: openPerson },
};

/** Of a newer client: its summary stands in. */
export const UNKNOWN_CARD = centred(Summary, (_, { content }) => content);

/** A text message that holds a product's record. */
export const PRODUCT_TEXT: MessageView = { Content: ProductText, frame: 'bubble' };

export function interactiveViewOf(content: string): MessageView {
  // Asked at every draw: most cards need not be read for it.
  const isCentred = content.includes('"center"') && readCard(content)?.isCentred;
  return { Content: InteractiveCard, frame: 'bare', hasNoMenu: true, isCentred };
}

function centred<Card>(
  Card: ComponentType<{ card: Card }>,
  read: (extra: Fields, message: DisplayMessage) => Card,
  onPress?: MessageView['onPress'],
): MessageView {
  const Content = ({ message }: MessageViewProps) => (
    // What was answered on a card must not stay for the next message that the list puts there.
    <View key={message.id} style={styles.slot}>
      <Card card={read(message.extra ?? {}, message)} />
    </View>
  );
  return { Content, frame: 'bare', isCentred: true, hasNoMenu: true, onPress };
}

function readEvent(extra: Fields, { content }: DisplayMessage) {
  const card = readScheduleCard(extra);
  return { ...card, title: card.title || content };
}

function Summary({ card }: { card: string }) {
  return <AppText style={styles.summary}>{card}</AppText>;
}

function CallResult({ message: { extra, isMe, content } }: MessageViewProps) {
  return <CallResultMessage metadata={extra} isMine={isMe} fallback={content} />;
}

function PersonalCard({ message }: MessageViewProps) {
  return <PersonalCardMessage card={readPersonalCard(message.extra ?? {})} />;
}

function ProductText({ message, openMenu }: MessageViewProps) {
  const card = parseProduct(message.content);
  return card && <ProductCard card={card} onLongPress={openMenu} />;
}

function InteractiveCard({ message }: MessageViewProps) {
  const room = useRoom();
  return (
    <FeishuCard
      key={message.id}
      content={message.content}
      onAction={room ? action => void postCardAction(message, action, room.update) : undefined}
    />
  );
}

const styles = StyleSheet.create({
  slot: { alignSelf: 'center', width: '100%', maxWidth: CARD_WIDTH },
  summary: { fontSize: 18, lineHeight: 26, textAlign: 'center' },
});
