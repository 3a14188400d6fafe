import { useState } from 'react';
import { View } from 'react-native';
import { Labelled, Radio, SelectField } from '../../ui';

interface ChoiceFieldProps<Value> {
  label: string;
  accessibilityLabel: string;
  value: Value;
  options: readonly { value: Value; label: string }[];
  onChange(value: Value): void;
}

/** Unfolds its choices where it stands, since that is in a sheet already. */
export function ChoiceField<Value>(props: ChoiceFieldProps<Value>) {
  const { label, accessibilityLabel, value, options, onChange } = props;
  const [isUnfolded, setIsUnfolded] = useState(false);
  return (
    <Labelled label={label}>
      <SelectField
        accessibilityLabel={accessibilityLabel}
        value={options.find(option => option.value === value)?.label ?? String(value)}
        onPress={() => setIsUnfolded(!isUnfolded)}
      />
      {isUnfolded && (
        <View role="radiogroup">
          {options.map(option => (
            <Radio
              key={option.label}
              label={option.label}
              checked={option.value === value}
              onPress={() => {
                onChange(option.value);
                setIsUnfolded(false);
              }}
            />
          ))}
        </View>
      )}
    </Labelled>
  );
}
