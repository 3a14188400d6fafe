import { VideoView as SystemVideo, useVideoPlayer } from 'expo-video';
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import type { VideoViewProps } from './videoView.types';

export function VideoView({ uri, isPlaying, onError }: VideoViewProps) {
  const player = useVideoPlayer(uri);
  useEffect(() => (isPlaying ? player.play() : player.pause()), [player, isPlaying]);
  useEffect(() => {
    const watching = player.addListener('statusChange', ({ status }) => {
      if (status === 'error') onError();
    });
    return () => watching.remove();
  }, [player, onError]);
  return <SystemVideo player={player} contentFit="contain" style={StyleSheet.absoluteFill} />;
}
