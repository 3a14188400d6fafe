/** The panel below the input: emoji by their groups, and the user's own stickers. */
import { memo, useEffect, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { emojiField } from '../../platform/input/emojiField';
import { AppText, type AppTheme, useThemedStyles } from '../../ui';
import { pressOnSpace, scrollSidewaysByWheel } from '../../ui/accessibility';
import { EMOJI_GROUP_TABS, getEmojiByGroup, getEmojiInfo, STICKER_TAB_KEY } from './catalogue';
import { EmojiGrid } from './EmojiGrid';
import { useRecentEmoji } from './recentEmoji';
import { StickerGrid } from './StickerGrid';

export interface EmojiPickerProps {
  onEmoji(key: string, isBig: boolean): void;
  onSticker(url: string): void;
}

const GROUPS = getEmojiByGroup();
const [FIRST_TAB] = EMOJI_GROUP_TABS;

export const EmojiPicker = memo(function EmojiPicker({ onEmoji, onSticker }: EmojiPickerProps) {
  const styles = useThemedStyles(createStyles);
  const [tab, setTab] = useState<string>(FIRST_TAB.key);
  const { recent, remember } = useRecentEmoji();
  useEffect(emojiField.loadFont, []);

  const recentEmoji = recent.flatMap(codepoint => {
    const info = getEmojiInfo(codepoint);
    return info ? [{ codepoint, info }] : [];
  });
  return (
    <View style={styles.picker}>
      <ScrollView
        horizontal
        role="tablist"
        showsHorizontalScrollIndicator={false}
        {...scrollSidewaysByWheel}
        style={styles.tabRow}
        contentContainerStyle={styles.tabs}
      >
        {EMOJI_GROUP_TABS.map(({ key, label }) => (
          <Tab key={key} label={label} isSelected={key === tab} onPress={() => setTab(key)} />
        ))}
      </ScrollView>
      {tab === STICKER_TAB_KEY ? (
        <StickerGrid onPick={onSticker} />
      ) : (
        <EmojiGrid
          key={tab}
          emoji={GROUPS.get(tab) ?? []}
          recent={tab === FIRST_TAB.key ? recentEmoji : []}
          onPick={(key, isBig) => {
            remember(key);
            onEmoji(key, isBig);
          }}
        />
      )}
    </View>
  );
});

function Tab(props: { label: string; isSelected: boolean; onPress(): void }) {
  const styles = useThemedStyles(createStyles);
  const { label, isSelected, onPress } = props;
  return (
    <Pressable
      role="tab"
      aria-selected={isSelected}
      onPress={onPress}
      {...pressOnSpace(onPress)}
      style={styles.tab}
    >
      <AppText
        variant="subhead"
        tone="secondary"
        style={[styles.chip, isSelected && styles.chosen]}
      >
        {label}
      </AppText>
    </Pressable>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    picker: { flex: 1 },
    tabRow: { flexGrow: 0, flexShrink: 0 },
    tabs: { paddingHorizontal: spacing.space2 },
    tab: { minHeight: 44, justifyContent: 'center', outlineOffset: -2 },
    chip: {
      paddingHorizontal: spacing.space3,
      paddingVertical: spacing.space1,
      borderRadius: radii.full,
    },
    chosen: { backgroundColor: colors.background.accentSoft, color: colors.action.accent },
  });
