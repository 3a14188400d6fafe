import { StyleSheet, View } from 'react-native';
import { spacing } from '../theme/theme';
import { Radio } from './Radio';

export interface ChoicesProps<Value> {
  choices: readonly { value: Value; label: string }[];
  /** May be none of the choices: then none is marked. */
  value: Value | undefined;
  onChange(value: Value): void;
  /** Keeps the margins of a card's rows. */
  isInset?: boolean;
}

/** One of a few, all in sight. */
export function Choices<Value>({ choices, value, onChange, isInset }: ChoicesProps<Value>) {
  return (
    <View role="radiogroup" style={isInset && styles.inset}>
      {choices.map(choice => (
        <Radio
          key={choice.label}
          label={choice.label}
          checked={choice.value === value}
          onPress={() => onChange(choice.value)}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  inset: { paddingHorizontal: spacing.space4, paddingVertical: spacing.space2 },
});
