import { useEffect, useRef } from 'react';
import { endRecording, holdRecording } from '../audio/oneRecording';
import type { VideoViewProps } from './videoView.types';

export function VideoView({ uri, isPlaying, onError }: VideoViewProps) {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    const player = video.current;
    if (!player || !isPlaying) return;
    endRecording();
    // Where the browser won't start it, its controls are there.
    player.play().catch(() => {});
    const letGo = holdRecording(() => player.pause());
    return () => {
      letGo();
      player.pause();
    };
  }, [isPlaying]);
  return (
    // biome-ignore lint/a11y/useMediaCaption: people's own videos have none
    <video
      ref={video}
      aria-label="视频"
      src={uri}
      controls
      playsInline
      onError={onError}
      style={FILL}
    />
  );
}

const FILL = { position: 'absolute', width: '100%', height: '100%' } as const;
