/** The elements of a card that report what the user does with them. */
import { useState } from 'react';
import { Pressable, StyleSheet, TextInput, View } from 'react-native';
import { openCardUrl } from '../../../../core/navigation/navigation';
import { AppText, type AppTheme, confirm, useAppTheme, useThemedStyles } from '../../../../ui';
import { chosen } from '../../../../ui/accessibility';
import { Icon } from '../../../../ui/icons/Icon';
import { pressOnSpace } from '../../../../ui/keysAndMouse';
import { inPlace } from './inPlace';
import type { Control, Element, ElementOf } from './model';
import type { OnAction } from './useReports';

interface Props<Kind extends Element['kind']> {
  control: ElementOf<Kind>;
  onAction?: OnAction;
}

export function CardButton({ control, onAction }: Props<'button'>) {
  const styles = useThemedStyles(createStyles);
  const { label, link, value } = control;
  const isDisabled = link === undefined && value === undefined && !onAction;
  const press = async () => {
    if (!(await isConfirmed(control))) return;
    if (link === undefined) onAction?.(actionOf(control, value));
    else openCardUrl(link);
  };
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={isDisabled}
      hitSlop={4}
      onPress={press}
      style={({ pressed }) => [
        styles.button,
        pressed && styles.pressedButton,
        isDisabled && styles.disabled,
      ]}
    >
      <AppText variant="subhead" tone="inverse" style={styles.buttonLabel}>
        {label}
      </AppText>
    </Pressable>
  );
}

export function TextField({ control, onAction }: Props<'field'>) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const [text, setText] = useState('');
  const isMultiline = control.tag === 'textarea';
  return (
    <TextInput
      accessibilityLabel={control.label}
      placeholder={control.label}
      placeholderTextColor={colors.text.tertiary}
      multiline={isMultiline}
      value={text}
      onChangeText={typed => {
        setText(typed);
        onAction?.(actionOf(control, typed), 'typed in');
      }}
      onBlur={() => onAction?.(actionOf(control, text), 'left')}
      style={[styles.field, isMultiline && styles.multiline]}
    />
  );
}

const MARKS = {
  checkbox: { on: 'checkbox-marked', off: 'checkbox-blank-outline' },
  radio: { on: 'radiobox-marked', off: 'radiobox-blank' },
} as const;

/** Radios form no group: each is switched on and off by itself. */
export function Toggle({ control, onAction }: Props<'toggle'>) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const [isOn, setIsOn] = useState(false);
  const role = control.tag === 'radio' ? 'radio' : 'checkbox';
  const flip = () => {
    setIsOn(!isOn);
    onAction?.(actionOf(control, !isOn));
  };
  return (
    <Pressable
      accessibilityRole={role}
      accessibilityLabel={control.label}
      aria-checked={isOn}
      onPress={flip}
      {...pressOnSpace(flip)}
      style={styles.toggle}
    >
      <Icon name={MARKS[role][isOn ? 'on' : 'off']} size={20} color={colors.action.accent} />
      <AppText variant="subhead" style={styles.toggleLabel}>
        {control.label}
      </AppText>
    </Pressable>
  );
}

export function OptionList({ control, onAction }: Props<'options'>) {
  const styles = useThemedStyles(createStyles);
  // By its value, since a newer card may list the options in another order.
  const [choice, setChoice] = useState<{ value: unknown }>();
  const choose = async (value: unknown) => {
    if (!(await isConfirmed(control))) return;
    setChoice({ value });
    onAction?.(actionOf(control, value));
  };
  return (
    <View style={styles.options}>
      <AppText variant="caption" tone="secondary">
        {control.label}
      </AppText>
      {inPlace(control.options, ({ text, value }) => {
        const isChosen = choice !== undefined && choice.value === value;
        return (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={text}
            {...chosen(isChosen)}
            onPress={() => choose(value)}
            style={({ pressed }) => [styles.option, (isChosen || pressed) && styles.chosenOption]}
          >
            <AppText variant="subhead">{text}</AppText>
          </Pressable>
        );
      })}
    </View>
  );
}

const isConfirmed = async ({ question }: Control) =>
  !question || confirm(question.title, question.message, { confirmText: '确认' });

const actionOf = ({ tag, elementId }: Control, value: unknown) => ({ tag, elementId, value });

const createStyles = ({ colors, radii, spacing }: AppTheme) => {
  const box = {
    paddingHorizontal: 10,
    paddingVertical: spacing.space2,
    borderWidth: 1,
    borderColor: colors.border.default,
    borderRadius: radii.md,
    backgroundColor: colors.surface.primary,
  };
  return StyleSheet.create({
    button: {
      alignSelf: 'flex-start',
      maxWidth: '100%',
      paddingHorizontal: spacing.space4,
      paddingVertical: spacing.space2,
      borderRadius: radii.md,
      backgroundColor: colors.action.accent,
    },
    pressedButton: { backgroundColor: colors.action.accentPressed },
    disabled: { opacity: 0.45 },
    buttonLabel: { fontWeight: '600' },
    field: { ...box, minHeight: 38, fontSize: 14, color: colors.text.primary },
    multiline: { minHeight: 84, textAlignVertical: 'top' },
    toggle: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2, minHeight: 34 },
    toggleLabel: { flex: 1 },
    options: { gap: 6 },
    option: box,
    chosenOption: {
      borderColor: colors.action.accent,
      backgroundColor: colors.background.accentSoft,
    },
  });
};
