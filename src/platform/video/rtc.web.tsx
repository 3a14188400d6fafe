import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import type { StreamViewProps } from './rtc.types';

export const { mediaDevices } = navigator;
export const PeerConnection = RTCPeerConnection;
export type Stream = MediaStream;

export function stopStream(stream: Stream): void {
  for (const track of stream.getTracks()) track.stop();
}

/** A page keeps its camera while it is hidden. */
export const regainCamera = (_camera: Stream): void => {};

/** A page has no say in where sound goes. */
export const routeSoundForVideo = (): (() => void) => () => {};

export function StreamView({
  stream,
  accessibilityLabel,
  isMirrored,
  style,
}: StreamViewProps<Stream>) {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    if (video.current) video.current.srcObject = stream;
  }, [stream]);
  return (
    <View style={style}>
      {/* biome-ignore lint/a11y/useMediaCaption: a call has none */}
      <video
        ref={video}
        aria-label={accessibilityLabel}
        autoPlay
        playsInline
        style={{
          width: '100%',
          height: '100%',
          objectFit: 'cover',
          scale: isMirrored ? '-1 1' : 1,
        }}
      />
    </View>
  );
}
