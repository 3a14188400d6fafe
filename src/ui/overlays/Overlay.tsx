/** The dimmed layer of dialogs and sheets. */
import type { ReactNode } from 'react';
import {
  KeyboardAvoidingView,
  Pressable,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native';
import { ModalLayer } from '../../platform/dialogs/modalLayer';
import { GivesWay } from '../screens/FormColumn';
import { RoomBelow } from '../screens/roomBelow';
import { useAppTheme } from '../theme/theme';
import { ToastHost } from './showToast';

interface OverlayProps {
  visible: boolean;
  title?: string;
  /** The back key or Escape was pressed. */
  onClose?(): void;
  /** It stays when the others are closed for a screen. */
  isKept?: boolean;
  /** Of the layer, which places the content. */
  style: StyleProp<ViewStyle>;
  children: ReactNode;
}

export function Overlay(props: OverlayProps) {
  const { visible, title, onClose, isKept, style, children } = props;
  const { colors } = useAppTheme();
  return (
    <ModalLayer visible={visible} label={title} onClose={() => onClose?.()} isKept={isKept}>
      <KeyboardAvoidingView
        behavior="padding"
        style={[styles.layer, { backgroundColor: colors.overlay.default }, style]}
      >
        {/* It covers the page whole, down to the edge. */}
        <RoomBelow value={null}>
          <GivesWay value>{children}</GivesWay>
        </RoomBelow>
      </KeyboardAvoidingView>
      {visible && <ToastHost />}
    </ModalLayer>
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
