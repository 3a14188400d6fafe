import { type ComponentRef, type ReactNode, useRef, useState } from 'react';
import { KeyboardAvoidingView, StyleSheet, View } from 'react-native';

/** Fills the rest of a screen, and ends where the keyboard begins. */
export function AboveKeyboard({ children }: { children: ReactNode }) {
  const frame = useRef<ComponentRef<typeof View>>(null);
  // React Native's view knows only its place in its parent: not the header above that.
  const [top, setTop] = useState(0);
  return (
    <View
      ref={frame}
      style={styles.fill}
      onLayout={() => frame.current?.measureInWindow((_, y) => setTop(y))}
    >
      <KeyboardAvoidingView style={styles.fill} behavior="padding" keyboardVerticalOffset={top}>
        {children}
      </KeyboardAvoidingView>
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
