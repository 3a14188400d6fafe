import { showAlert } from '../../platform/dialogs/alert';

export const tell = (text: string) => showAlert('提示', text);
