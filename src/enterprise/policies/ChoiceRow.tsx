import { useState } from 'react';
import { View } from 'react-native';
import { AppText, ListRow, Radio, useAppTheme } from '../../ui';
import { Icon } from '../../ui/icons/Icon';

interface ChoicesProps<Value> {
  choices: readonly { value: Value; label: string }[];
  /** May be none of the choices: then none is marked. */
  value: Value | undefined;
  onChange(value: Value): void;
}

export function Choices<Value>({ choices, value, onChange }: ChoicesProps<Value>) {
  const { space2, space4 } = useAppTheme().spacing;
  return (
    <View role="radiogroup" style={{ paddingHorizontal: space4, paddingVertical: space2 }}>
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

interface ChoiceRowProps<Value> extends ChoicesProps<Value> {
  label: string;
  /** Follows a value that is none of the choices. */
  unit?: string;
}

/** Shows a value, and opens its choices below itself. */
export function ChoiceRow<Value>({ label, unit = '', ...rest }: ChoiceRowProps<Value>) {
  const { colors } = useAppTheme();
  const [isOpen, setIsOpen] = useState(false);
  const current = rest.choices.find(({ value }) => value === rest.value);
  const pick = (value: Value) => {
    rest.onChange(value);
    setIsOpen(false);
  };
  return (
    <>
      <ListRow
        title={label}
        showChevron={false}
        trailing={
          <>
            <AppText variant="subhead" tone="secondary">
              {current?.label ?? `${rest.value}${unit}`}
            </AppText>
            <Icon
              name={isOpen ? 'chevron-up' : 'chevron-down'}
              size={20}
              color={colors.icon.secondary}
            />
          </>
        }
        onPress={() => setIsOpen(!isOpen)}
      />
      {isOpen && <Choices {...rest} onChange={pick} />}
    </>
  );
}
