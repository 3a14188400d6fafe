/** The system's picker of a date or a time. */
import NativePicker, { DateTimePickerAndroid } from '@react-native-community/datetimepicker';
import { useEffect, useEffectEvent } from 'react';
import { Platform } from 'react-native';
import type { SystemPicker, SystemPickerProps } from './systemPicker.types';

export const systemPicker: SystemPicker =
  Platform.OS === 'android' ? { kind: 'dialog', Picker: Dialog } : { kind: 'wheel', Picker: Wheel };

/** Opened once: the library's own component opens it anew whenever a handler changes. */
function Dialog({ mode, value, earliest, latest, testID, onChange, onClose }: SystemPickerProps) {
  const answer = useEffectEvent((picked?: Date) => {
    onClose();
    if (picked) onChange(picked);
  });
  const open = useEffectEvent(() => {
    DateTimePickerAndroid.open({
      mode,
      value,
      testID,
      is24Hour: true,
      minimumDate: earliest,
      maximumDate: latest,
      onValueChange: (_, picked) => answer(picked),
      onDismiss: () => answer(),
    });
    return () => void DateTimePickerAndroid.dismiss(mode);
  });
  useEffect(() => open(), []);
  return null;
}

function Wheel({ mode, value, earliest, latest, theme, testID, onChange }: SystemPickerProps) {
  return (
    <NativePicker
      mode={mode}
      display="spinner"
      // The wheel has no setting for 24 hours; it takes them from a locale that counts so.
      locale={mode === 'time' ? 'en-GB' : 'zh-CN'}
      themeVariant={theme}
      value={value}
      minimumDate={earliest}
      maximumDate={latest}
      testID={testID}
      style={{ alignSelf: 'center' }}
      onValueChange={(_, picked) => onChange(picked)}
    />
  );
}
