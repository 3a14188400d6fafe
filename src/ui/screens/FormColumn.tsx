import { createContext, type ReactNode, useContext } from 'react';
import { ScrollView, type StyleProp, type ViewStyle } from 'react-native';
import { device } from '../../platform/system/device';
import { besideField } from '../lists/besideField';
import { useAppTheme } from '../theme/theme';
import { AboveKeyboard } from './AboveKeyboard';

/** Whether what stands here gives way to the keyboard as a whole: a dialog does. */
export const GivesWay = createContext(false);

/** The fields of a form, one below the other: it scrolls and stays clear of the keyboard. */
export function FormColumn(props: { style?: StyleProp<ViewStyle>; children: ReactNode }) {
  const { spacing } = useAppTheme();
  // An iPhone's own way, which also follows the caret of a field of several lines. It reckons with a
  // column that stays where it is.
  const isSystems = !useContext(GivesWay) && device.os === 'ios';
  const column = (
    <ScrollView
      contentContainerStyle={[{ padding: spacing.space4, gap: spacing.space4 }, props.style]}
      {...besideField}
      automaticallyAdjustKeyboardInsets={isSystems}
    >
      {props.children}
    </ScrollView>
  );
  return isSystems ? column : <AboveKeyboard>{column}</AboveKeyboard>;
}
