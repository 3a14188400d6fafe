import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { device } from '../../platform/system/device';
import { AboveKeyboard } from '../../ui';

/** Room for a web page to be typed in. An iPhone's web view keeps clear of the keyboard by itself. */
export function PageArea({ children }: { children: ReactNode }) {
  if (device.os === 'ios') return <View style={styles.fill}>{children}</View>;
  return <AboveKeyboard>{children}</AboveKeyboard>;
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
