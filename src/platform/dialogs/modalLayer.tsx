import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useState,
} from 'react';
import { Modal, Platform } from 'react-native';
import { keyboard } from '../input/keyboard';
import type { ModalLayerProps } from './modalLayer.types';
import { noteOpen, type Stage, Turn } from './turns';

export const ModalLayer = Platform.OS === 'ios' ? InTurn : AtOnce;

interface LayerProps extends ModalLayerProps {
  /** In or out. Only an iPhone tells of both. */
  onFaded?(): void;
  children: ReactNode;
}

function Layer({ visible, label, onClose, onFaded, children }: LayerProps) {
  return (
    <Modal
      visible={visible}
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      animationType="fade"
      onRequestClose={onClose}
      // A field inside has asked for the keyboard before Android could show it.
      onShow={onFaded ?? keyboard.showSoon}
      onDismiss={onFaded}
      aria-label={label}
    >
      {children}
    </Modal>
  );
}

function AtOnce({ isKept = false, ...layer }: ModalLayerProps) {
  const close = useEffectEvent(layer.onClose);
  const isClosable = layer.visible && !isKept;
  useEffect(() => (isClosable ? noteOpen(() => close()) : undefined), [isClosable]);
  return <Layer {...layer} />;
}

const Within = createContext<Turn | undefined>(undefined);

function InTurn({ visible, onClose, children, ...layer }: ModalLayerProps) {
  const within = useContext(Within);
  const [stage, setStage] = useState<Stage>('away');
  const [turn] = useState(() => new Turn(within, setStage));

  useLayoutEffect(() => {
    turn.close = onClose;
  });
  useLayoutEffect(() => (visible ? turn.open() : turn.end()), [turn, visible]);
  useLayoutEffect(() => () => turn.unmount(), [turn]);

  return (
    <Layer
      {...layer}
      visible={stage === 'holding' || (stage === 'shown' && visible)}
      onClose={onClose}
      onFaded={() => turn.hasFaded()}
    >
      <Within value={turn}>{children}</Within>
    </Layer>
  );
}
