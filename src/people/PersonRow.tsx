/** The rows of lists of people. */
import { memo, type ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, Avatar, CheckMark, Skeleton, useThemedStyles } from '../ui';
import { subheading, useDescription } from '../ui/accessibility';
import { pressOnSpace } from '../ui/keysAndMouse';
import type { Person } from './person';

export const LetterRow = memo(function LetterRow(props: { letter: string; height?: number }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={[styles.letter, { height: props.height }]}>
      <AppText variant="footnote" tone="tertiary" {...subheading}>
        {props.letter}
      </AppText>
    </View>
  );
});

type Shown = Pick<Person, 'name' | 'avatar' | 'detail'> & { isGroup?: boolean };

interface PersonRowProps<Item> {
  person: Item;
  /** What a screen reader says before the name. */
  spokenBefore?: string;
  /** Makes the row a check box. */
  checked?: boolean;
  disabled?: boolean;
  /** A role, a state: nothing to press. */
  trailing?: ReactNode;
  height?: number;
  onPress(person: Item): void;
}

function Row<Item extends Shown>(props: PersonRowProps<Item>) {
  const { person, spokenBefore = '', checked, disabled, trailing, height } = props;
  const styles = useThemedStyles(createStyles);
  const onPress = () => props.onPress(person);
  const { name, avatar, detail, isGroup } = person;
  const described = useDescription(detail, trailing);
  const isCheckbox = checked !== undefined;
  return (
    <Pressable
      accessibilityRole={isCheckbox ? 'checkbox' : 'button'}
      accessibilityLabel={spokenBefore + name}
      aria-checked={checked}
      {...described.of}
      disabled={disabled}
      onPress={onPress}
      {...(isCheckbox && !disabled && pressOnSpace(onPress))}
      style={({ pressed }) => [
        styles.contact,
        { height },
        pressed && styles.pressed,
        disabled && styles.disabled,
      ]}
    >
      {isCheckbox && <CheckMark checked={checked} />}
      <Avatar source={{ uri: avatar }} name={name} size={isCheckbox ? 40 : 44} isGroup={isGroup} />
      <View style={styles.texts}>
        <AppText variant="bodyMedium" numberOfLines={1}>
          {name}
        </AppText>
        {!!detail && (
          <AppText variant="footnote" tone="tertiary" numberOfLines={1} {...described.text}>
            {detail}
          </AppText>
        )}
      </View>
      {!!trailing && (
        <View style={styles.trailing} {...described.more}>
          {typeof trailing === 'string' ? (
            <AppText variant="footnote" tone="tertiary">
              {trailing}
            </AppText>
          ) : (
            trailing
          )}
        </View>
      )}
    </Pressable>
  );
}

export const PersonRow = memo(Row) as typeof Row;

/** While there is nothing to show yet. */
export function PersonSkeleton() {
  const styles = useThemedStyles(createStyles);
  return (
    <View aria-busy accessibilityLabel="加载中">
      {Array.from({ length: 8 }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they are all the same
        <View key={index} style={styles.contact}>
          <Skeleton width={44} height={44} />
          <View style={styles.skeletonTexts}>
            <Skeleton width="45%" height={14} />
            <Skeleton width="25%" height={12} />
          </View>
        </View>
      ))}
    </View>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    letter: {
      justifyContent: 'center',
      paddingHorizontal: spacing.space4,
      backgroundColor: colors.background.grouped,
    },
    contact: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      minHeight: 60,
      paddingLeft: spacing.space4,
      // Clear of the letters at the side.
      paddingRight: spacing.space8,
      // Rows fill the list from edge to edge: outside of them the focus would not be seen.
      outlineOffset: -2,
    },
    pressed: { backgroundColor: colors.background.selected },
    disabled: { opacity: 0.55 },
    texts: { flex: 1 },
    trailing: { display: 'contents' },
    skeletonTexts: { flex: 1, gap: spacing.space2 },
  });
