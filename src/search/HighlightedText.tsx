import type { ComponentProps } from 'react';
import { Text } from 'react-native';
import { AppText, useAppTheme } from '../ui';
import { splitAtKeyword } from './highlight';

interface Props extends Omit<ComponentProps<typeof AppText>, 'children'> {
  text: string;
  keyword: string;
}

export function HighlightedText({ text, keyword, ...looks }: Props) {
  const color = useAppTheme().colors.action.accent;
  return (
    <AppText {...looks}>
      {splitAtKeyword(text, keyword).map((piece, place) =>
        place % 2 === 0 ? (
          piece
        ) : (
          // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of one text never move
          <Text key={place} style={{ color }}>
            {piece}
          </Text>
        ),
      )}
    </AppText>
  );
}
