import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useFilledForm } from '../core/query/useFilledForm';
import { LONGEST_MESSAGE } from '../core/textLimits';
import type { FavoriteNote } from '../im/favorites/favoriteApi';
import {
  AppText,
  type AppTheme,
  BottomSheet,
  Button,
  confirm,
  Input,
  Overwritten,
  Textarea,
  useAction,
  useThemedStyles,
} from '../ui';
import { Icon } from '../ui/icons/Icon';

interface Props {
  /** The one to edit; without it a new one is written. */
  note?: FavoriteNote;
  refetch?(): Promise<{ data?: FavoriteNote }>;
  /** `source` is the copy that was edited. When it rejects, the dialog stays with what was typed. */
  onSave(note: FavoriteNote, source: FavoriteNote): Promise<void>;
  onClose(): void;
}

const BLANK: FavoriteNote = { title: '', content: '', tags: [] };
const nothing = async () => ({});

/** Drawn only while it is open, so that each opening begins anew. */
export function FavoriteNoteDialog({ note, refetch = nothing, onSave, onClose }: Props) {
  const styles = useThemedStyles(createStyles);
  const { form, source, change, ...filled } = useFilledForm(note ?? BLANK, copy => copy);
  const { title, content, tags } = form;
  const [typedTag, setTypedTag] = useState('');
  const allTags = [...new Set([...tags, typedTag.trim()])].filter(Boolean);
  const edited = { title: title.trim(), content, tags: allTags };
  const saving = useAction(() => filled.save(() => onSave(edited, source), refetch), {
    failure: '保存失败',
    onDone: onClose,
  });

  function addTag() {
    change({ tags: allTags });
    setTypedTag('');
  }
  /** For what may be no more than a tap beside the sheet, to put the keyboard away. */
  async function leave() {
    const isWritten = title !== source.title || content !== source.content;
    const answers = { cancelText: '继续编辑', confirmText: '放弃', danger: true };
    if (!isWritten || (await confirm('放弃这次编辑？', '写下的内容不会保存。', answers))) onClose();
  }
  return (
    <BottomSheet visible title={note ? '编辑笔记' : '新建笔记'} onClose={leave}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.fields}>
        <Input
          label="标题"
          placeholder="输入笔记标题"
          autoFocus
          value={title}
          onChangeText={title => change({ title })}
        />
        <Textarea
          label="内容"
          placeholder="支持 Markdown 格式"
          maxLength={LONGEST_MESSAGE}
          value={content}
          onChangeText={content => change({ content })}
          inputStyle={styles.content}
        />
        {!note && (
          <Input
            label="标签"
            placeholder="输入标签，回车添加"
            returnKeyType="done"
            blurOnSubmit={false}
            value={typedTag}
            onChangeText={setTypedTag}
            onSubmitEditing={addTag}
            onBlur={addTag}
          />
        )}
        {!note && tags.length > 0 && (
          <View style={styles.tags}>
            {tags.map(tag => (
              <Pressable
                key={tag}
                accessibilityRole="button"
                accessibilityLabel={`移除标签${tag}`}
                hitSlop={6}
                onPress={() => change({ tags: tags.filter(other => other !== tag) })}
                style={styles.tag}
              >
                <AppText variant="subhead" numberOfLines={1} style={styles.tagText}>
                  {tag}
                </AppText>
                <Icon name="close" size={14} />
              </Pressable>
            ))}
          </View>
        )}
      </ScrollView>
      <View style={styles.fields}>
        <Overwritten
          lines={filled.overwritten(({ title, content }) => ({ 标题: title, 内容: content }))}
        />
      </View>
      <View style={styles.buttons}>
        <Button type="secondary" title="取消" onPress={onClose} containerStyle={styles.button} />
        <Button
          title={saving.isBusy ? '保存中...' : '保存'}
          disabled={!title.trim()}
          loading={saving.isBusy}
          onPress={() => saving.run()}
          containerStyle={styles.button}
        />
      </View>
    </BottomSheet>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    fields: { paddingHorizontal: spacing.space4 },
    content: { minHeight: 160 },
    tags: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.space2 },
    tag: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space1,
      maxWidth: '100%',
      minHeight: 32,
      paddingHorizontal: spacing.space3,
      borderRadius: radii.full,
      backgroundColor: colors.background.selected,
    },
    tagText: { flexShrink: 1 },
    buttons: { flexDirection: 'row', gap: spacing.space3, padding: spacing.space4 },
    button: { flex: 1 },
  });
