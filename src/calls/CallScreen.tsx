import { useEffect } from 'react';
import { StatusBar, StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import type { ScreenProps } from '../core/navigation/routes';
import { coverDialogs } from '../platform/dialogs/turns';
import { device } from '../platform/system/device';
import { AppText, Avatar } from '../ui';
import { Overlay } from '../ui/overlays/Overlay';
import { immersiveColors, radii, spacing } from '../ui/theme/theme';
import { CallControls } from './CallControls';
import type { CallInfo } from './callMachine';
import { hangup, useCallStore } from './callService';
import { statusOf } from './callTexts';
import { useCall } from './useCall';
import { useCallScreen } from './useCallScreen';
import { VideoLayer } from './video/VideoLayer';

export function CallScreen(wanted: ScreenProps<'CallScreen'>) {
  useCallScreen(wanted);
  // There the route itself lies above all, and no back key exists.
  if (device.os === 'ios') return <CallAbove />;
  // Above any dialog, which waits below with what was written into it.
  return (
    <Overlay visible isKept title="通话" onClose={onBack} style={styles.screen}>
      <CallView />
    </Overlay>
  );
}

/** What opens on the screens below waits until the call has gone. */
function CallAbove() {
  useEffect(coverDialogs, []);
  return <CallView />;
}

/** Only a running call is ended so: a stray press must not turn somebody away. */
function onBack(): void {
  if (useCallStore.getState().callState === 'connected') hangup();
}

function CallView() {
  const call = useCall();
  const { callState, currentCall } = call;
  if (!currentCall) return <View style={styles.screen} />;

  const isConnected = callState === 'connected';
  const showsVideo =
    currentCall.callType === 'video' && (isConnected || callState === 'connecting');
  return (
    <View style={styles.screen}>
      <StatusBar barStyle="light-content" />
      {showsVideo && <VideoLayer {...call} />}
      <SafeAreaView style={styles.column}>
        {/* The focus lands here, not on a button: a call may come in the middle of typing. */}
        <View tabIndex={-1} style={styles.middle}>
          {!showsVideo && <Party {...currentCall} />}
          <AppText
            role={isConnected ? 'timer' : 'status'}
            variant={isConnected ? 'title1' : 'callout'}
            style={[styles.status, isConnected && styles.bright, showsVideo && styles.overVideo]}
          >
            {statusOf(call)}
          </AppText>
        </View>
        <View style={styles.controls}>
          <CallControls {...call} />
        </View>
      </SafeAreaView>
    </View>
  );
}

function Party({ remoteUserName, remoteUserAvatar, callMode, participantNames }: CallInfo) {
  return (
    <View style={styles.party}>
      <Avatar source={{ uri: remoteUserAvatar }} name={remoteUserName} size={100} />
      <AppText variant="title1" role="heading" numberOfLines={2} style={styles.name}>
        {remoteUserName}
      </AppText>
      {callMode === 'group' && !!participantNames?.length && (
        <AppText variant="subhead" numberOfLines={2} style={styles.participants}>
          {participantNames.join('、')}
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: immersiveColors.background },
  column: { flex: 1, paddingHorizontal: spacing.space6, userSelect: 'none' },
  middle: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.space4,
    outlineWidth: 0,
    outlineStyle: 'solid',
  },
  party: { alignItems: 'center', gap: spacing.space3 },
  name: { color: immersiveColors.text, textAlign: 'center' },
  participants: { color: immersiveColors.textMuted, textAlign: 'center' },
  // As high as the clock, so that nothing moves when it comes.
  status: { minHeight: 36, color: immersiveColors.textMuted, fontVariant: ['tabular-nums'] },
  bright: { color: immersiveColors.text },
  overVideo: {
    minHeight: 0,
    marginTop: 'auto',
    paddingHorizontal: spacing.space3,
    borderRadius: radii.full,
    color: immersiveColors.text,
    backgroundColor: immersiveColors.overlay,
  },
  controls: {
    minHeight: 264,
    justifyContent: 'flex-end',
    gap: spacing.space6,
    paddingBottom: spacing.space8,
  },
});
