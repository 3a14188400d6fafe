/** The dimmed layer of dialogs and sheets. */
import { type ReactNode, useEffect, useEffectEvent, useInsertionEffect, useRef } from 'react';
import {
  KeyboardAvoidingView,
  Modal,
  Pressable,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native';
import { rememberFocus, wasKeyForInputMethod } from '../../platform/input/focus';
import { onBackPress } from '../../platform/screen/backButton';
import { useAppTheme } from '../theme/theme';
import { ToastHost } from './showToast';

interface OverlayProps {
  visible: boolean;
  title?: string;
  /** The back key or Escape was pressed. */
  onClose?(): void;
  /** Of the layer, which places the content. */
  style: StyleProp<ViewStyle>;
  children: ReactNode;
}

export function Overlay({ visible, title, onClose, style, children }: OverlayProps) {
  const { colors } = useAppTheme();
  const returnFocus = useRef(() => {});
  // Before a field inside takes the focus.
  useInsertionEffect(() => {
    if (visible) returnFocus.current = rememberFocus();
  }, [visible]);
  const onBack = useEffectEvent(() => {
    onClose?.();
    return true;
  });
  useEffect(() => (visible ? onBackPress(() => onBack()) : undefined), [visible]);
  return (
    <Modal
      visible={visible}
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      animationType="fade"
      onRequestClose={() => {
        if (!wasKeyForInputMethod()) onClose?.();
      }}
      onDismiss={() => returnFocus.current()}
      aria-label={title}
    >
      <KeyboardAvoidingView
        behavior="padding"
        style={[styles.layer, { backgroundColor: colors.overlay.default }, style]}
      >
        {children}
      </KeyboardAvoidingView>
      {visible && <ToastHost />}
    </Modal>
  );
}

/** A tap beside the content. It comes behind that, so that the keyboard's focus starts there. */
export function Backdrop({ label = '关闭弹层', onPress }: { label?: string; onPress(): void }) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      tabIndex={-1}
      onPress={onPress}
      style={StyleSheet.absoluteFill}
    />
  );
}

const styles = StyleSheet.create({ layer: { flex: 1 } });
