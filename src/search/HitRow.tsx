/** The rows of search results. Each opens what it shows, unless it is told otherwise. */

import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { type FileContent, isVideoFile } from '../core/messages/content';
import { navigateToChat, openRoute } from '../core/navigation/navigation';
import { CachedImage } from '../media/views/CachedImage';
import { FileIcon } from '../media/views/FileIcon';
import { AppText, type AppTheme, Avatar, useAppTheme, useThemedStyles } from '../ui';
import { Icon } from '../ui/icons/Icon';
import { HighlightedText } from './HighlightedText';
import { excerpt } from './highlight';
import { type MessageHit, type NameHit, pictureOf } from './hits';
import { useNamed } from './useNamed';

/** `isBrief` for a suggestion: smaller, and the name alone. */
export function NameRow(props: { hit: NameHit; keyword: string; isBrief?: boolean }) {
  const { hit, keyword, isBrief = false } = props;
  const { id, name, detail } = hit;
  const isGroup = hit.kind === 'group';
  const open = () =>
    isGroup
      ? navigateToChat({ sessionId: id, name, isGroup })
      : openRoute('UserProfile', { userId: id });
  const avatar = (
    <Avatar
      source={{ uri: hit.avatar }}
      name={name || (isGroup ? '群' : '')}
      size={isBrief ? 36 : 44}
      circle={isBrief && !isGroup}
      isGroup={isGroup}
    />
  );
  return (
    <Row label={name} onPress={open} leading={avatar}>
      <HighlightedText variant="bodyMedium" numberOfLines={1} text={name} keyword={keyword} />
      {!isBrief && detail !== '' && (
        <HighlightedText
          variant="subhead"
          tone="tertiary"
          numberOfLines={1}
          text={detail}
          keyword={isGroup ? '' : keyword}
        />
      )}
    </Row>
  );
}

export const openInChat = ({ id, conversation }: MessageHit) =>
  navigateToChat({ ...conversation, scrollToMessageId: id });

interface MessageRowProps {
  hit: MessageHit;
  keyword: string;
  /** Where hits come from many conversations. */
  namesConversation?: boolean;
  onPress?(): void;
}

export function MessageRow({ keyword, namesConversation, onPress, ...props }: MessageRowProps) {
  const styles = useThemedStyles(createStyles);
  const hit = useNamed(props.hit);
  const { conversation, senderName, time, file } = hit;
  const open = onPress ?? (() => openInChat(hit));
  const place = namesConversation && conversation.name !== senderName && conversation.name;
  const who = place ? `${senderName} · ${place}` : senderName;

  if (hit.kind === 'file' && file) {
    return (
      <Row label={file.name} onPress={open} leading={<KindOfFile {...file} />}>
        <HighlightedText
          variant="bodyMedium"
          numberOfLines={1}
          text={file.name}
          keyword={keyword}
        />
        <AppText variant="footnote" tone="tertiary" numberOfLines={1}>{`${who} · ${time}`}</AppText>
      </Row>
    );
  }

  const text = excerpt(hit.text, keyword);
  const picture = pictureOf(hit);
  return (
    <Row
      label={`${who}：${text}`}
      onPress={open}
      leading={picture && <CachedImage {...picture} resizeMode="cover" style={styles.picture} />}
    >
      <View style={styles.line}>
        <AppText variant="footnote" tone="secondary" numberOfLines={1} style={styles.fill}>
          {who}
        </AppText>
        <AppText variant="caption" tone="tertiary">
          {time}
        </AppText>
      </View>
      <HighlightedText variant="callout" numberOfLines={2} text={text} keyword={keyword} />
    </Row>
  );
}

function KindOfFile({ name, mimeType }: FileContent) {
  const color = useAppTheme().colors.action.accent;
  if (isVideoFile(mimeType, name)) return <Icon name="movie" size={44} color={color} />;
  if (/\.(mp3|wav)$/i.test(name)) return <Icon name="music-box" size={44} color={color} />;
  return <FileIcon mimeType={mimeType} fileName={name} size={44} />;
}

function Row(props: { label: string; leading: ReactNode; onPress(): void; children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={props.label}
      onPress={() => props.onPress()}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      {props.leading}
      <View style={styles.texts}>{props.children}</View>
    </Pressable>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      minHeight: 56,
      paddingHorizontal: spacing.space4,
      paddingVertical: 10,
      outlineOffset: -2,
    },
    pressed: { backgroundColor: colors.background.selected },
    texts: { flex: 1, gap: 2 },
    line: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2 },
    fill: { flex: 1 },
    picture: {
      width: 44,
      height: 44,
      borderRadius: radii.sm,
      backgroundColor: colors.background.subtle,
    },
  });
