import type { StyleProp, ViewStyle } from 'react-native';

/** A browser plays the stream's sound through this view, so it stays while the picture is off. */
export interface StreamViewProps<Stream> {
  stream: Stream;
  accessibilityLabel: string;
  /** As people know themselves. */
  isMirrored?: boolean;
  /** Lies over another stream. */
  isOnTop?: boolean;
  style: StyleProp<ViewStyle>;
}
