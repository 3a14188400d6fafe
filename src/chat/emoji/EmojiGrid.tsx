import { FlatList, Image, Pressable, StyleSheet, View } from 'react-native';
import { getEmojiImageSmall } from '../../media/emoji/pictures';
import { AppText, type AppTheme, useThemedStyles } from '../../ui';
import { openMenuByMouse } from '../../ui/keysAndMouse';
import type { EmojiEntry } from './catalogue';

interface Props {
  emoji: readonly EmojiEntry[];
  /** One row above the others. */
  recent: readonly EmojiEntry[];
  /** A long press asks for the big one. */
  onPick(key: string, isBig: boolean): void;
}

const COLUMNS = 8;
const ROW_HEIGHT = 48;

/** Draws the rows in sight and a few more, so that only their pictures are fetched. */
export function EmojiGrid({ emoji, recent, onPick }: Props) {
  const styles = useThemedStyles(createStyles);
  const cell = (entry: EmojiEntry) => <Cell key={entry.codepoint} {...entry} onPick={onPick} />;
  const title = (text: string) => (
    <AppText variant="caption" tone="tertiary" style={styles.title}>
      {text}
    </AppText>
  );
  return (
    <FlatList
      data={emoji}
      numColumns={COLUMNS}
      keyExtractor={({ codepoint }) => codepoint}
      renderItem={({ item }) => cell(item)}
      initialNumToRender={7}
      windowSize={2}
      ListHeaderComponent={
        recent.length > 0 ? (
          <>
            {title('最近')}
            <View style={styles.row}>{recent.map(cell)}</View>
            {title('表情')}
          </>
        ) : undefined
      }
      contentContainerStyle={styles.grid}
    />
  );
}

function Cell({ codepoint, info, onPick }: EmojiEntry & Pick<Props, 'onPick'>) {
  const styles = useThemedStyles(createStyles);
  const pickBig = () => onPick(codepoint, true);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={info.label}
      onPress={() => onPick(codepoint, false)}
      onLongPress={pickBig}
      {...openMenuByMouse(pickBig)}
      style={({ pressed }) => [styles.cell, pressed && styles.pressed]}
    >
      <Image source={getEmojiImageSmall(codepoint)} fadeDuration={0} style={styles.picture} />
    </Pressable>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    grid: { paddingHorizontal: spacing.space2 },
    title: { paddingHorizontal: spacing.space2, paddingVertical: spacing.space1 },
    row: { flexDirection: 'row' },
    cell: {
      width: `${100 / COLUMNS}%`,
      height: ROW_HEIGHT,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radii.md,
      outlineOffset: -2,
    },
    pressed: { backgroundColor: colors.background.selected },
    picture: { width: 32, height: 32, pointerEvents: 'none' },
  });
