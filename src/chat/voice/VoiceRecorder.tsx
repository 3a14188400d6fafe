/** The button that is held to talk. */
import { type ComponentRef, useEffect, useRef, useState } from 'react';
import { PanResponder, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useStore } from 'zustand';
import { useSidewaysDrags } from '../../core/navigation/useSidewaysDrags';
import { allGestures } from '../../platform/screen/gestureStyle';
import { AppText, type AppTheme, useThemedStyles } from '../../ui';
import { holdByKeyboard } from '../../ui/keysAndMouse';
import { RecordingNotice, RecordingPanel } from './RecordingPanel';
import { createRecorder, type RecordedVoice } from './recorder';

const NOTICE_DURATION = 1200;

export function VoiceRecorder({ onRecordEnd }: { onRecordEnd(voice: RecordedVoice): void }) {
  const styles = useThemedStyles(createStyles);
  // An object, so that the same words once more start their time again.
  const [notice, setNotice] = useState<{ text: string } | null>(null);
  const owner = useRef(onRecordEnd);
  useEffect(() => {
    owner.current = onRecordEnd;
  });
  const [{ store, dispatch }] = useState(() =>
    createRecorder({
      onRecorded: voice => owner.current(voice),
      onNotice: text => setNotice({ text }),
    }),
  );
  const { state, levels } = useStore(store);
  const [gesture] = useState(() =>
    PanResponder.create({
      onStartShouldSetPanResponderCapture: () => true,
      onPanResponderTerminationRequest: () => false,
      onPanResponderGrant: () => dispatch({ type: 'press' }),
      onPanResponderMove: (_, { dx, dy }) => dispatch({ type: 'move', dx, dy }),
      onPanResponderRelease: () => dispatch({ type: 'lift' }),
      onPanResponderTerminate: () => dispatch({ type: 'abort' }),
    }),
  );

  useEffect(() => {
    if (!notice) return;
    const timer = setTimeout(() => setNotice(null), NOTICE_DURATION);
    return () => clearTimeout(timer);
  }, [notice]);

  useSidewaysDrags();
  useEffect(() => () => dispatch({ type: 'abort' }), [dispatch]);

  const place = useRef<ComponentRef<typeof View>>(null);
  const [offset, setOffset] = useState(0);
  const { width } = useWindowDimensions();

  return (
    <View
      ref={place}
      style={styles.place}
      onLayout={() => place.current?.measureInWindow(x => setOffset(x))}
    >
      <View
        accessible
        role="button"
        aria-label="按住说话"
        style={[styles.button, state.isPressing && styles.held, allGestures]}
        {...gesture.panHandlers}
        {...holdByKeyboard(type => dispatch({ type }))}
      >
        <AppText variant="bodyMedium">{state.isPressing ? '松开 发送' : '按住 说话'}</AppText>
      </View>
      {/* As wide as the window, wherever the button stands. */}
      <View style={[styles.above, { left: -offset, width }]}>
        {state.isPressing ? (
          <RecordingPanel state={state} levels={levels} />
        ) : (
          notice && <RecordingNotice text={notice.text} />
        )}
      </View>
    </View>
  );
}

const createStyles = ({ colors, radii }: AppTheme) =>
  StyleSheet.create({
    place: { flex: 1 },
    button: {
      alignItems: 'center',
      justifyContent: 'center',
      minHeight: 44,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.border.strong,
      borderRadius: radii.xl,
      cursor: 'pointer',
      userSelect: 'none',
    },
    held: { backgroundColor: colors.background.selected },
    above: { position: 'absolute', bottom: 68, alignItems: 'center', pointerEvents: 'none' },
  });
