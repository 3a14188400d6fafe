/** The panel below the input: emoji by their groups, and the user's own stickers. */
import { type ComponentRef, memo, useEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { emojiField } from '../../platform/input/emojiField';
import { AppText, type AppTheme, sidewaysStrip, useThemedStyles } from '../../ui';
import { pressOnSpace } from '../../ui/keysAndMouse';
import { EMOJI_GROUP_TABS, getEmojiByGroup, getEmojiInfo, STICKER_TAB_KEY } from './catalogue';
import { EmojiGrid } from './EmojiGrid';
import { useRecentEmoji } from './recentEmoji';
import { StickerGrid } from './StickerGrid';

export interface EmojiPickerProps {
  /** The open one, or the first. Its owner keeps it, since the picker goes when the panel closes. */
  tab: string | undefined;
  onTabChange(tab: string): void;
  onEmoji(key: string, isBig: boolean): void;
  onSticker(url: string): void;
}

const GROUPS = getEmojiByGroup();
const [FIRST_TAB] = EMOJI_GROUP_TABS;
/** So much of the tabs before the open one is in view when the picker opens. */
const GLIMPSE = 100;

export const EmojiPicker = memo(function EmojiPicker(props: EmojiPickerProps) {
  const { tab = FIRST_TAB.key, onTabChange, onEmoji, onSticker } = props;
  const styles = useThemedStyles(createStyles);
  const { recent, remember } = useRecentEmoji();
  useEffect(emojiField.loadFont, []);
  const row = useRef<ComponentRef<typeof ScrollView>>(null);
  const [openedAt] = useState(tab);

  const recentEmoji = recent?.flatMap(codepoint => {
    const info = getEmojiInfo(codepoint);
    return info ? [{ codepoint, info }] : [];
  });
  return (
    <View style={styles.picker}>
      <ScrollView
        ref={row}
        {...sidewaysStrip}
        role="tablist"
        style={styles.tabRow}
        contentContainerStyle={styles.tabs}
      >
        {EMOJI_GROUP_TABS.map(({ key, label }) => (
          <Tab
            key={key}
            label={label}
            isSelected={key === tab}
            onPress={() => onTabChange(key)}
            onPlace={x =>
              key === openedAt && row.current?.scrollTo({ x: x - GLIMPSE, animated: false })
            }
          />
        ))}
      </ScrollView>
      {tab === STICKER_TAB_KEY ? (
        <StickerGrid onPick={onSticker} />
      ) : (
        recentEmoji && (
          <EmojiGrid
            key={tab}
            emoji={GROUPS.get(tab) ?? []}
            recent={tab === FIRST_TAB.key ? recentEmoji : []}
            onPick={(key, isBig) => {
              remember(key);
              onEmoji(key, isBig);
            }}
          />
        )
      )}
    </View>
  );
});

interface TabProps {
  label: string;
  isSelected: boolean;
  onPress(): void;
  onPlace(x: number): void;
}

function Tab({ label, isSelected, onPress, onPlace }: TabProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      role="tab"
      aria-selected={isSelected}
      onPress={onPress}
      {...pressOnSpace(onPress)}
      onLayout={({ nativeEvent }) => onPlace(nativeEvent.layout.x)}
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
