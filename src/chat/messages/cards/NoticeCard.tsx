/** An announcement and an invitation into a company: they look alike, and differ in their link. */
import type { NoticeCardExtra } from '../../../core/messages/cards';
import { openCardUrl } from '../../../core/navigation/navigation';
import { AppText } from '../../../ui';
import { LinkText } from '../../../ui/text/LinkText';
import { CardFoot, CardPanel, CardTitle } from './CardPanel';
import { openInvitation } from './cardLinks';

interface Props {
  card: NoticeCardExtra;
}

export function OfficialNoticeCard({ card }: Props) {
  return <Notice card={card} linkText={card.link.text} onLink={openCardUrl} />;
}

export function InviteCard({ card }: Props) {
  return <Notice card={card} linkText={card.link.url && card.link.text} onLink={openInvitation} />;
}

function Notice({
  card,
  linkText,
  onLink,
}: Props & { linkText: string; onLink(url: string): void }) {
  return (
    <CardPanel>
      {/* Whole: a notice has no page of its own. */}
      {card.title !== '' && <CardTitle lines={0}>{card.title}</CardTitle>}
      {card.content !== '' && (
        <AppText variant="subhead" tone="secondary">
          {card.content}
        </AppText>
      )}
      {linkText !== '' && (
        <CardFoot>
          <LinkText isAlone onPress={() => onLink(card.link.url)}>
            {linkText}
          </LinkText>
        </CardFoot>
      )}
    </CardPanel>
  );
}
