import { Modal } from 'react-native';
import type { ModalLayerProps } from './modalLayer.types';

export function ModalLayer({ visible, label, onClose, children }: ModalLayerProps) {
  return (
    <Modal
      visible={visible}
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      animationType="fade"
      onRequestClose={onClose}
      aria-label={label}
    >
      {children}
    </Modal>
  );
}
