import type { ReactNode } from 'react';
import { Text } from 'react-native';
import { extractUrlFragments } from '../../core/webAddress';
import { withWideTabs } from '../../platform/screen/tabsInText';
import { LongText, useAppTheme } from '../../ui';
import { linkByKeyboard } from '../../ui/keysAndMouse';
import { EmojiText } from '../emoji/EmojiText';

export interface LinkHandlers {
  onLink(address: string): void;
  /** A phone asks the link itself, not the bubble around it. */
  onLongPress?(): void;
}

interface Props {
  text: string;
  /** Left out, addresses are plain text. */
  links?: LinkHandlers;
  /** Of its emoji, and of those that were sent big. */
  size?: number;
  bigSize?: number;
}

/** Each link is a view, and a message has room for tens of thousands: beyond these they are text. */
const MOST_LINKS = 200;

/** Text as it was typed, with its emoji and links. It takes the looks of the `Text` around it. */
export function MessageText({ text, links, size = 18, bigSize }: Props) {
  return (
    <LongText
      text={withWideTabs(text)}
      draw={portion => (
        <EmojiText text={portion} size={size} bigSize={bigSize} drawText={links && linker(links)} />
      )}
    />
  );
}

/** Draws the stretches of one text, and counts its links across them. */
function linker(links: LinkHandlers) {
  let count = 0;
  return (text: string) => {
    const drawn: ReactNode[] = [];
    let length = 0;
    for (const piece of extractUrlFragments(text)) {
      if (piece.isUrl && ++count > MOST_LINKS) return [...drawn, text.slice(length)];
      drawn.push(
        piece.isUrl ? (
          <Link key={length} address={piece.text} {...links}>
            {piece.text}
          </Link>
        ) : (
          piece.text
        ),
      );
      length += piece.text.length;
    }
    return drawn;
  };
}

interface LinkProps extends LinkHandlers {
  address: string;
  isUnderlined?: boolean;
  children: ReactNode;
}

export function Link({ address, isUnderlined = false, children, onLink, onLongPress }: LinkProps) {
  const { colors } = useAppTheme();
  const open = () => onLink(address);
  return (
    <Text
      accessibilityRole="link"
      onPress={open}
      onLongPress={onLongPress}
      {...linkByKeyboard(open)}
      style={[{ color: colors.action.accent }, isUnderlined && { textDecorationLine: 'underline' }]}
    >
      {children}
    </Text>
  );
}
