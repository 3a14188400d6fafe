import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText, Choices, type ChoicesProps, ListRow, useAppTheme } from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { spacing } from '../../ui/theme/theme';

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
          <View style={styles.value}>
            <AppText variant="subhead" tone="secondary">
              {current?.label ?? `${rest.value}${unit}`}
            </AppText>
            <Icon
              name={isOpen ? 'chevron-up' : 'chevron-down'}
              size={20}
              color={colors.icon.secondary}
            />
          </View>
        }
        onPress={() => setIsOpen(!isOpen)}
      />
      {isOpen && <Choices {...rest} onChange={pick} isInset />}
    </>
  );
}

const styles = StyleSheet.create({
  value: { flexDirection: 'row', alignItems: 'center', gap: spacing.space3 },
});
