import { showAlert } from '../../platform/dialogs/alert';

interface Answers {
  confirmText?: string;
  cancelText?: string;
  /** Agreeing deletes or ends something. */
  danger?: boolean;
}

/** Asks a question, and resolves to whether the user agreed. */
export const confirm = (
  title: string,
  message?: string,
  { confirmText = '确定', cancelText = '取消', danger = false }: Answers = {},
) =>
  new Promise<boolean>(resolve =>
    showAlert(title, message, [
      { text: cancelText, style: 'cancel', onPress: () => resolve(false) },
      {
        text: confirmText,
        style: danger ? 'destructive' : 'default',
        onPress: () => resolve(true),
      },
    ]),
  );
