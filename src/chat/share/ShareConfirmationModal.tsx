import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { formatFileSize } from '../../core/formatFileSize';
import { CachedImage } from '../../media/views/CachedImage';
import { AppText, type AppTheme, Avatar, Button, Textarea, useThemedStyles } from '../../ui';
import { Icon, type IconName } from '../../ui/icons/Icon';
import { Backdrop, Overlay } from '../../ui/overlays/Overlay';
import { type IncomingShareItem, isWords, totalSize } from './shareItems';
import {
  type IncomingShareTarget,
  type IncomingShareTask,
  MAX_NOTE_LENGTH,
  withTarget,
} from './shareTask';

interface Props {
  task: IncomingShareTask;
  target: IncomingShareTarget;
  isBusy: boolean;
  onCancel(): void;
  onConfirm(note: string): void;
}

const SHOWN_ITEMS = 3;

/** What will be sent to whom, and a field for a note. Open from its first draw on. */
export function ShareConfirmationModal({ task, target, isBusy, onCancel, onConfirm }: Props) {
  const styles = useThemedStyles(createStyles);
  const [note, setNote] = useState(task.note ?? '');
  const { items } = withTarget(task, target);
  const title = `发送给 ${target.name}`;
  const hasFiles = items.some(({ mediaKind }) => !isWords(mediaKind));
  return (
    <Overlay visible title={title} onClose={onCancel} style={styles.layer}>
      <View accessibilityViewIsModal style={styles.card}>
        <View style={styles.row}>
          <Avatar
            source={{ uri: target.avatar }}
            name={target.name}
            size={44}
            isGroup={target.type === 'group'}
          />
          <AppText variant="headline" numberOfLines={1} style={styles.fill}>
            {title}
          </AppText>
        </View>
        <ScrollView style={styles.items} contentContainerStyle={styles.column}>
          {items.slice(0, SHOWN_ITEMS).map(item => (
            <Item key={item.id} item={item} />
          ))}
          <AppText variant="footnote" tone="tertiary">
            共 {items.length} 项{hasFiles && ` · ${formatFileSize(totalSize(items))}`}
          </AppText>
        </ScrollView>
        <View>
          <Textarea
            accessibilityLabel="给朋友留言"
            placeholder="给朋友留言"
            maxLength={MAX_NOTE_LENGTH}
            value={note}
            onChangeText={setNote}
          />
          <AppText variant="caption" tone="tertiary" style={styles.counter}>
            {note.length}/{MAX_NOTE_LENGTH}
          </AppText>
        </View>
        <View style={styles.row}>
          <Button title="取消" type="secondary" containerStyle={styles.fill} onPress={onCancel} />
          <Button
            title="发送"
            loading={isBusy}
            containerStyle={styles.fill}
            onPress={() => onConfirm(note)}
          />
        </View>
      </View>
      <Backdrop onPress={onCancel} />
    </Overlay>
  );
}

const ICONS = {
  video: 'video-outline',
  text: 'message-text-outline',
  url: 'link-variant',
  file: 'file-outline',
} satisfies Record<string, IconName>;

function Item({ item }: { item: IncomingShareItem }) {
  const styles = useThemedStyles(createStyles);
  const { mediaKind: kind, displayName, status, errorMessage } = item;
  const details = [
    isWords(kind) ? displayName : formatFileSize(item.size),
    status === 'sent' ? '已发送' : errorMessage,
  ];
  return (
    <View style={styles.row}>
      {kind === 'image' ? (
        <CachedImage uri={item.localUri} style={styles.picture} />
      ) : (
        <View style={[styles.picture, styles.tile]}>
          <Icon name={ICONS[kind]} />
        </View>
      )}
      <View style={styles.fill}>
        <AppText variant="subhead" numberOfLines={isWords(kind) ? 2 : 1}>
          {isWords(kind) ? item.content : displayName}
        </AppText>
        <AppText variant="caption" tone={errorMessage ? 'danger' : 'tertiary'} numberOfLines={1}>
          {details.filter(Boolean).join(' · ')}
        </AppText>
      </View>
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    layer: { alignItems: 'center', justifyContent: 'center', padding: spacing.space6 },
    card: {
      zIndex: 1,
      flexShrink: 1,
      gap: spacing.space3,
      width: '100%',
      maxWidth: 420,
      padding: spacing.space4,
      borderRadius: radii.xl,
      backgroundColor: colors.surface.primary,
    },
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.space3 },
    fill: { flex: 1 },
    items: { flexGrow: 0, maxHeight: 210 },
    column: { gap: spacing.space2 },
    picture: { width: 44, height: 44, borderRadius: radii.md },
    tile: {
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.background.selected,
    },
    counter: { marginTop: spacing.space1, textAlign: 'right' },
  });
