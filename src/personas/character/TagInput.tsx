import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { LONGEST_NAME } from '../../core/textLimits';
import { type AppTheme, FilterChip, IconButton, Input, Labelled, useThemedStyles } from '../../ui';

interface TagInputProps {
  label: string;
  tags: readonly string[];
  presetTags?: readonly string[];
  onChange(tags: string[]): void;
}

/** A list of words: offered ones to tap, and own ones to type. */
export function TagInput({ label, tags, presetTags = [], onChange }: TagInputProps) {
  const styles = useThemedStyles(createStyles);
  const [typed, setTyped] = useState('');
  /** What is being typed is among the tags already: whoever saves without a press on "+" means it too. */
  const [typedTag, setTypedTag] = useState<string>();
  const finished = tags.filter(tag => tag !== typedTag);

  function type(text: string) {
    const tag = text.trim();
    const isNew = tag !== '' && !finished.includes(tag);
    setTyped(text);
    setTypedTag(isNew ? tag : undefined);
    onChange(isNew ? [...finished, tag] : finished);
  }

  function add() {
    if (!typedTag) return;
    setTyped('');
    setTypedTag(undefined);
  }

  function toggle(tag: string) {
    // Chosen in place of being written to its end.
    if (tag === typedTag) add();
    else onChange(tags.includes(tag) ? tags.filter(held => held !== tag) : [...tags, tag]);
  }

  return (
    <View role="group" aria-label={label}>
      <Labelled label={label}>
        <View style={[styles.row, styles.wrapping]}>
          {[...new Set([...presetTags, ...finished])].map(tag => (
            <FilterChip
              key={tag}
              label={tag}
              selected={finished.includes(tag)}
              onPress={() => toggle(tag)}
            />
          ))}
        </View>
        <View style={styles.row}>
          <Input
            placeholder="添加自定义..."
            accessibilityLabel={`自定义${label}`}
            maxLength={LONGEST_NAME}
            value={typed}
            onChangeText={type}
            onSubmitEditing={add}
            blurOnSubmit={false}
            containerStyle={styles.field}
          />
          <IconButton icon="plus" variant="subtle" accessibilityLabel="添加标签" onPress={add} />
        </View>
      </Labelled>
    </View>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2 },
    wrapping: { flexWrap: 'wrap' },
    field: { flex: 1, marginBottom: 0 },
  });
