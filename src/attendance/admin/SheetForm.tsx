/** The parts that the administration's sheets are made of. */
import { Children, type ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button, besideField, SwitchRow } from '../../ui';
import { spacing } from '../../ui/theme/theme';

interface SheetFormProps {
  cancelLabel: string;
  saveTitle: string;
  saveLabel?: string;
  isSaving: boolean;
  disabled?: boolean;
  onCancel(): void;
  onSave(): void;
  children: ReactNode;
}

/** Fields that scroll above two buttons that don't. */
export function SheetForm(props: SheetFormProps) {
  return (
    <>
      <ScrollView contentContainerStyle={styles.fields} {...besideField}>
        {props.children}
      </ScrollView>
      <SheetButtons>
        <Button
          type="secondary"
          title="取消"
          accessibilityLabel={props.cancelLabel}
          onPress={props.onCancel}
        />
        <Button
          title={props.saveTitle}
          accessibilityLabel={props.saveLabel ?? props.saveTitle}
          loading={props.isSaving}
          disabled={props.disabled}
          onPress={props.onSave}
        />
      </SheetButtons>
    </>
  );
}

export function SheetButtons({ children }: { children: ReactNode }) {
  return (
    <View style={styles.buttons}>
      <SideBySide>{children}</SideBySide>
    </View>
  );
}

export function SideBySide({ children }: { children: ReactNode }) {
  return (
    <View style={styles.pair}>
      {Children.map(children, child => (
        <View style={styles.half}>{child}</View>
      ))}
    </View>
  );
}

/** A switch for a field that is 0 or 1. */
export function FlagRow(props: {
  label: string;
  accessibilityLabel?: string;
  value: number | null;
  disabled?: boolean;
  onChange(value: number): void;
}) {
  return (
    <View style={styles.flag}>
      <SwitchRow
        label={props.label}
        accessibilityLabel={props.accessibilityLabel}
        value={props.value === 1}
        disabled={props.disabled}
        onValueChange={isOn => props.onChange(Number(isOn))}
      />
    </View>
  );
}

export function Wrapping({ children }: { children: ReactNode }) {
  return <View style={styles.wrapping}>{children}</View>;
}

const styles = StyleSheet.create({
  fields: { paddingHorizontal: spacing.space4, paddingTop: spacing.space2 },
  buttons: { paddingHorizontal: spacing.space4, paddingVertical: spacing.space3 },
  pair: { flexDirection: 'row', gap: spacing.space3 },
  half: { flex: 1 },
  // The row brings margins of its own.
  flag: { marginHorizontal: -spacing.space4, marginBottom: spacing.space2 },
  wrapping: { flexDirection: 'row', flexWrap: 'wrap', columnGap: spacing.space5 },
});
