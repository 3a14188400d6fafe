export interface AlertButton {
  text: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
}

/** Android shows no fourth. More choices are a sheet: `choose` in the kit. */
export type AlertButtons =
  [AlertButton] | [AlertButton, AlertButton] | [AlertButton, AlertButton, AlertButton];

/**
 * Modal, one after the other, closed only by its buttons ("确定" when none are given). The back key
 * presses the button that cancels, where there is one.
 */
export type ShowAlert = (title: string, message?: string, buttons?: AlertButtons) => void;
