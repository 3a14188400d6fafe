import { VideoView as SystemVideo, useVideoPlayer } from 'expo-video';
import { useEffect, useImperativeHandle } from 'react';
import { DeviceEventEmitter, Platform, StyleSheet } from 'react-native';
import { endRecording, holdRecording } from '../audio/oneRecording';
import { lendSession, pauseMusic } from '../audio/session';
import type { VideoViewProps } from './videoView.types';

export function VideoView({ ref, uri, isPlaying, onError }: VideoViewProps) {
  const player = useVideoPlayer(uri, created => {
    // Else it asks by itself to be heard alone, and another app's music doesn't come back.
    if (Platform.OS === 'android') created.audioMixingMode = 'mixWithOthers';
  });
  useImperativeHandle(ref, () => ({
    toggle() {
      if (player.playing) player.pause();
      // So Android calls a video at its end, where `play` does nothing.
      else if (player.status === 'idle') player.replay();
      else player.play();
    },
  }));
  useEffect(() => (isPlaying ? player.play() : player.pause()), [player, isPlaying]);
  useEffect(() => {
    if (!isPlaying) return;
    const giveBack = lendSession();
    endRecording();
    // An iPhone would play it on beneath a call.
    const letGo = holdRecording(() => player.pause());
    // Each time: while it was paused, another app may have begun to play.
    const starts = player.addListener('playingChange', change => {
      if (change.isPlaying) void pauseMusic();
    });
    // On Android, when the phone rings or another app wants to be heard.
    const losses = DeviceEventEmitter.addListener('onAudioFocusChange', ({ eventCode }) => {
      if (eventCode < 0) player.pause();
    });
    return () => {
      starts.remove();
      losses.remove();
      letGo();
      giveBack();
    };
  }, [player, isPlaying]);
  useEffect(() => {
    const watching = player.addListener('statusChange', ({ status }) => {
      if (status === 'error') onError();
    });
    return () => watching.remove();
  }, [player, onError]);
  return (
    <SystemVideo
      player={player}
      contentFit="contain"
      buttonOptions={BUTTONS}
      fullscreenOptions={FULL_SCREEN}
      style={StyleSheet.absoluteFill}
    />
  );
}

/** On Android they would stand beside the one that plays, where a tap closes the preview. */
const BUTTONS = { showSeekBackward: false, showSeekForward: false };

/**
 * Android's turns with the phone. An iPhone's shows no more than the preview does, and would stay in the
 * way when a tapped notification closes that.
 */
const FULL_SCREEN = { enable: Platform.OS === 'android' };
