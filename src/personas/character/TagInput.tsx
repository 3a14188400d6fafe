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

  const toggle = (tag: string) =>
    onChange(tags.includes(tag) ? tags.filter(held => held !== tag) : [...tags, tag]);

  function add() {
    const tag = typed.trim();
    if (tag === '' || tags.includes(tag)) return;
    onChange([...tags, tag]);
    setTyped('');
  }

  return (
    <View role="group" aria-label={label}>
      <Labelled label={label}>
        <View style={[styles.row, styles.wrapping]}>
          {[...new Set([...presetTags, ...tags])].map(tag => (
            <FilterChip
              key={tag}
              label={tag}
              selected={tags.includes(tag)}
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
            onChangeText={setTyped}
            onSubmitEditing={add}
            blurOnSubmit={false}
            // Whoever saves without having pressed "+" means this word too.
            onBlur={add}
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
