import { useNavigation } from '@react-navigation/native';
import { showAlert } from '../platform/dialogs/alert';
import { useIsOpen } from '../ui';

/** Gives what says that a form was saved; its button leaves the form, by default backwards. */
export function useSuccessAlert(message: string, leave?: () => void): () => void {
  const navigation = useNavigation();
  const isOpen = useIsOpen();
  const onPress = () => {
    if (isOpen()) (leave ?? navigation.goBack)();
  };
  return () => showAlert('成功', message, [{ text: '确定', onPress }]);
}
