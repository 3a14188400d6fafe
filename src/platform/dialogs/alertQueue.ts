import type { AlertButton, ShowAlert } from './alert.types';

export interface WaitingAlert {
  title: string;
  message: string | undefined;
  buttons: AlertButton[];
  /** What the back key presses. */
  cancel: AlertButton | undefined;
}

/** `present` shows one alert and reports, once it is gone, which button was pressed. */
export function queueAlerts(
  present: (alert: WaitingAlert, onClosed: (pressed?: AlertButton) => void) => void,
): ShowAlert {
  /** The first one is on screen. */
  const queue: WaitingAlert[] = [];

  function presentFirst(): void {
    const [alert] = queue;
    if (!alert) return;
    present(alert, pressed => {
      if (queue[0] !== alert) return;
      queue.shift();
      presentFirst();
      pressed?.onPress?.();
    });
  }

  return (title, message, buttons = [{ text: '确定' }]) => {
    queue.push({
      title,
      message,
      buttons,
      cancel: buttons.find(({ style }) => style === 'cancel'),
    });
    if (queue.length === 1) presentFirst();
  };
}
