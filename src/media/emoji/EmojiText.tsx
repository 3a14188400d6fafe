import type { ReactNode } from 'react';
import { Image } from 'react-native';
import { emojiCharacter, parseRenderSegments } from '../../core/messages/content';
import { pictureInText } from '../../platform/input/pictureInText';
import { getEmojiImage } from './pictures';

interface Props {
  text: string;
  /** Of an emoji, and of one that was sent big. */
  size: number;
  bigSize?: number;
  /** Draws what stands between the emoji. */
  drawText?(text: string): ReactNode;
}

/** Each picture is a view: beyond these a text goes on with the system's own emoji. */
const MOST_PICTURES = 200;

/** A text with its emoji as pictures. It stands inside a `Text`, and takes its looks. */
export function EmojiText({ text, size, bigSize = size, drawText }: Props) {
  let pictures = 0;
  return parseRenderSegments(text).map((segment, place) => {
    if (segment.type === 'text') return drawText?.(segment.text) ?? segment.text;
    const character = emojiCharacter(segment.codepoint);
    const picture = getEmojiImage(segment.codepoint);
    if (!picture || ++pictures > MOST_PICTURES) return character;
    const side = segment.type === 'bigemoji' ? bigSize : size;
    return (
      <Image
        // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of one text never move
        key={place}
        source={picture}
        accessibilityLabel={character}
        fadeDuration={0}
        style={[pictureInText, { width: side, height: side }]}
      />
    );
  });
}
