import { useState } from 'react';
import { Choices, Labelled, SelectField } from '../../ui';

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
        <Choices
          choices={options}
          value={value}
          onChange={picked => {
            onChange(picked);
            setIsUnfolded(false);
          }}
        />
      )}
    </Labelled>
  );
}
