import type { ReactNode } from 'react';
import { Text } from 'react-native';
import { emojiCharacter, parseRenderSegments } from '../../core/messages/content';
import { extractUrlFragments } from '../../core/webAddress';
import { useAppTheme } from '../../ui';
import { linkByKeyboard } from '../../ui/accessibility';

export interface LinkHandlers {
  onLink(address: string): void;
  /** A phone asks the link itself, not the bubble around it. */
  onLongPress(): void;
}

interface Props {
  text: string;
  /** Left out, addresses are plain text. */
  links?: LinkHandlers;
}

/** Text as it was typed, with its emoji and links. It takes the looks of the `Text` around it. */
export function MessageText({ text, links }: Props) {
  // Keyed by their places, which the pieces of one text never change.
  return parseRenderSegments(text).map((segment, place) => {
    if (segment.type === 'text') return links ? linked(segment.text, links) : segment.text;
    const character = emojiCharacter(segment.codepoint);
    if (segment.type === 'emoji') return character;
    return (
      // biome-ignore lint/suspicious/noArrayIndexKey: see above
      <Text key={place} style={bigEmoji}>
        {character}
      </Text>
    );
  });
}

const bigEmoji = { fontSize: 56, lineHeight: 72 };

const linked = (text: string, links: LinkHandlers) =>
  extractUrlFragments(text).map((piece, place) =>
    piece.isUrl ? (
      // biome-ignore lint/suspicious/noArrayIndexKey: see above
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
