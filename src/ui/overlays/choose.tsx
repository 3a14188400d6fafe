import { ScrollView } from 'react-native';
import { create } from 'zustand';
import { Icon, type IconName } from '../icons/Icon';
import { ListRow } from '../lists/ListRow';
import { AppText } from '../text/AppText';
import { useAppTheme } from '../theme/theme';
import { BottomSheet } from './BottomSheet';

export interface Choice<Value> {
  value: Value;
  label: string;
  description?: string;
  icon?: IconName;
  /** What is set now: it has a tick. */
  selected?: boolean;
  danger?: boolean;
  disabled?: boolean;
}

interface Sheet {
  title: string;
  hint?: string;
  /** They stay while the sheet slides away. */
  choices: readonly Choice<unknown>[];
  /** There while the sheet is open. */
  answer?(index?: number): void;
}

const useSheet = create<Sheet>()(() => ({ title: '', choices: [] }));

/** Offers choices in a sheet. Resolves to the chosen value, or to undefined when it was closed. */
export function choose<const Value>(
  title: string,
  choices: readonly Choice<Value>[],
  hint?: string,
) {
  useSheet.getState().answer?.();
  return new Promise<Value | undefined>(resolve => {
    const answer = (index = -1) => {
      useSheet.setState({ answer: undefined });
      resolve(choices[index]?.value);
    };
    useSheet.setState({ title, hint, choices, answer });
  });
}

export function ChoiceHost() {
  const { colors, spacing } = useAppTheme();
  const { title, hint, choices, answer } = useSheet();
  return (
    <BottomSheet visible={answer !== undefined} title={title} onClose={() => answer?.()}>
      <ScrollView>
        {!!hint && (
          <AppText variant="footnote" tone="tertiary" style={{ paddingHorizontal: spacing.space4 }}>
            {hint}
          </AppText>
        )}
        {choices.map(({ label, description, icon, selected, danger, disabled }, index) => (
          <ListRow
            // biome-ignore lint/suspicious/noArrayIndexKey: labels may repeat, and nothing moves
            key={index}
            title={label}
            subtitle={description}
            danger={danger}
            disabled={disabled}
            leading={icon && <Icon name={icon} color={danger ? colors.text.danger : undefined} />}
            trailing={selected && <Icon name="check" size={20} color={colors.action.accent} />}
            selected={selected}
            showChevron={false}
            onPress={() => answer?.(index)}
          />
        ))}
      </ScrollView>
    </BottomSheet>
  );
}
