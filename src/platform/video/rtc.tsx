/** WebRTC under the names that a browser gives it. */
import { Platform } from 'react-native';
import InCallManager from 'react-native-incall-manager';
import { type MediaStream, RTCView } from 'react-native-webrtc';
import { holdSession } from '../audio/session';
import type { StreamViewProps } from './rtc.types';

export { mediaDevices, RTCPeerConnection as PeerConnection } from 'react-native-webrtc';
export type Stream = MediaStream;

export function stopStream(stream: Stream): void {
  for (const track of stream.getTracks()) track.stop();
  stream.release();
}

/**
 * For whoever returns to the app. Android takes the camera away from one that is not in front, and the
 * library neither tells nor asks for it again until the track is switched on anew.
 */
export function regainCamera(camera: Stream): void {
  if (Platform.OS !== 'android') return;
  for (const track of camera.getTracks()) {
    track.enabled = false;
    track.enabled = true;
  }
}

/** Sound comes from the loudspeaker or a headset, until the returned function is called. */
export function routeSoundForVideo(): () => void {
  const letGo = holdSession();
  InCallManager.start({ media: 'video' });
  return () => {
    InCallManager.stop();
    letGo();
  };
}

export function StreamView({ stream, isMirrored, isOnTop, ...view }: StreamViewProps<Stream>) {
  return (
    <RTCView
      {...view}
      streamURL={stream.toURL()}
      objectFit="cover"
      mirror={isMirrored}
      zOrder={isOnTop ? 1 : 0}
    />
  );
}
