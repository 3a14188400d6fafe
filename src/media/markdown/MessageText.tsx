import type { ReactNode } from 'react';
import { Text } from 'react-native';
import { extractUrlFragments } from '../../core/webAddress';
import { useAppTheme } from '../../ui';
import { linkByKeyboard } from '../../ui/accessibility';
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

/** Text as it was typed, with its emoji and links. It takes the looks of the `Text` around it. */
export function MessageText({ text, links, size = 18, bigSize }: Props) {
  const drawText = links && ((piece: string) => linked(piece, links));
  return <EmojiText text={text} size={size} bigSize={bigSize} drawText={drawText} />;
}

const linked = (text: string, links: LinkHandlers) =>
  extractUrlFragments(text).map((piece, place) =>
    piece.isUrl ? (
      // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of one text never move
      <Link key={place} address={piece.text} {...links}>
        {piece.text}
      </Link>
    ) : (
      piece.text
    ),
  );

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
