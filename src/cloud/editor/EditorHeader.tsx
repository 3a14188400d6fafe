import { useRef, useState } from 'react';
import { Pressable, StyleSheet, TextInput, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import {
  AppText,
  type AppTheme,
  BackButton,
  SegmentedControl,
  useAppTheme,
  useDismiss,
  useThemedStyles,
} from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { LONGEST_NAME } from '../files/limits';
import type { EditorMode, EditorState, SaveState } from './editorState';

interface Props {
  document: EditorState;
  onRename(title: string): void;
  onSave(): void;
  onMode(mode: EditorMode): void;
}

const MODES = [
  { value: 'preview', label: '预览' },
  { value: 'edit', label: '编辑' },
] as const;

const SAVE_LABELS: Record<SaveState, string> = {
  idle: '保存',
  saving: '保存中...',
  saved: '已保存',
  failed: '保存失败',
};

export function EditorHeader({ document, onRename, onSave, onMode }: Props) {
  const styles = useThemedStyles(createStyles);
  return (
    <SafeAreaView edges={['top']} style={styles.header}>
      <View style={styles.row}>
        <BackButton />
        <Title title={document.title} onRename={onRename} />
        <SaveButton document={document} onPress={onSave} />
        <View style={styles.modes}>
          <SegmentedControl value={document.mode} options={MODES} onChange={onMode} />
        </View>
      </View>
    </SafeAreaView>
  );
}

function Title({ title, onRename }: { title: string; onRename(title: string): void }) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  /** The title before the input opened, while it is open. */
  const [former, setFormer] = useState<string>();
  const wasClosedByKey = useRef(false);
  const closeByKey = () => {
    wasClosedByKey.current = true;
    setFormer(undefined);
  };
  useDismiss(former !== undefined, closeByKey);

  if (former !== undefined) {
    return (
      <TextInput
        accessibilityLabel="文档标题"
        defaultValue={former}
        maxLength={LONGEST_NAME}
        // At every key: on a phone a press on "保存" leaves the focus where it is.
        onChangeText={text => onRename(text.trim() || former)}
        onBlur={() => setFormer(undefined)}
        onSubmitEditing={closeByKey}
        returnKeyType="done"
        autoFocus
        style={styles.input}
      />
    );
  }
  return (
    <Pressable
      ref={button => {
        if (wasClosedByKey.current) button?.focus();
        wasClosedByKey.current = false;
      }}
      accessibilityRole="button"
      accessibilityLabel={`重命名 ${title}`}
      onPress={() => setFormer(title)}
      style={styles.title}
    >
      <AppText variant="headline" numberOfLines={1} style={styles.name}>
        {title}
      </AppText>
      <Icon name="pencil-outline" size={16} color={colors.icon.secondary} />
    </Pressable>
  );
}

function SaveButton({ document, onPress }: { document: EditorState; onPress(): void }) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const { save, mode, isUnsaved } = document;
  // A new title or a failed save leaves something to save in the preview too.
  const disabled = save === 'saving' || (mode === 'preview' && !isUnsaved);
  const resting = disabled ? colors.text.disabled : colors.action.accent;
  const color = {
    idle: resting,
    saving: resting,
    saved: colors.status.success,
    failed: colors.text.danger,
  }[save];
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="手动保存"
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.save, pressed && styles.pressed]}
    >
      <Icon name={save === 'saved' ? 'check' : 'content-save-outline'} size={20} color={color} />
      <AppText variant="tab" aria-live="polite" style={{ color }}>
        {SAVE_LABELS[save]}
      </AppText>
    </Pressable>
  );
}

const createStyles = ({ colors, radii, spacing, typography }: AppTheme) =>
  StyleSheet.create({
    header: {
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.border.default,
      backgroundColor: colors.background.canvas,
    },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space1,
      minHeight: 56,
      paddingHorizontal: spacing.space2,
    },
    title: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space1,
      minHeight: 44,
      paddingLeft: spacing.space2,
    },
    name: { flexShrink: 1 },
    input: {
      flex: 1,
      minWidth: 0,
      minHeight: 40,
      paddingHorizontal: spacing.space2,
      borderRadius: radii.md,
      backgroundColor: colors.background.subtle,
      fontSize: typography.headline.fontSize,
      color: colors.text.primary,
    },
    save: {
      minWidth: 56,
      minHeight: 44,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radii.md,
    },
    pressed: { backgroundColor: colors.background.selected },
    modes: { width: 104 },
  });
