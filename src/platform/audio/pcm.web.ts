import { PermissionRefusedError } from '../privacy/permissions.types';
import { type OpenMicrophone, type OpenPlayer, SAMPLE_RATE, samplesOf } from './pcm.types';

/** A computer has no earpiece, so the page plays one by speaking softly. */
const EARPIECE_VOLUME = 0.5;

export const openMicrophone: OpenMicrophone = async onFrame => {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true }).catch(error => {
    throw error.name === 'NotAllowedError' ? new PermissionRefusedError() : error;
  });
  const stopTracks = () => {
    for (const track of stream.getTracks()) track.stop();
  };
  try {
    const { node, context } = await startWorklet('microphone', {
      numberOfOutputs: 0,
      channelCount: 1,
      channelCountMode: 'explicit',
    });
    node.port.onmessage = ({ data }) => onFrame(new Uint8Array(data));
    context.createMediaStreamSource(stream).connect(node);
    return () => {
      stopTracks();
      node.port.close();
      void context.close();
    };
  } catch (error) {
    stopTracks();
    throw error;
  }
};

export const openPlayer: OpenPlayer = async () => {
  const { node, context } = await startWorklet('player', { outputChannelCount: [1] });
  const volume = new GainNode(context);
  const route = new GainNode(context, { gain: EARPIECE_VOLUME });
  node.connect(volume).connect(route).connect(context.destination);
  return {
    enqueue(frame) {
      const { buffer, length } = samplesOf(frame);
      if (length > 0) node.port.postMessage(buffer.slice(0, length * 2));
    },
    clear: () => node.port.postMessage('clear'),
    setVolume(value) {
      volume.gain.value = value;
    },
    setLoudspeaker(isOn) {
      route.gain.value = isOn ? 1 : EARPIECE_VOLUME;
    },
    close: () => void context.close(),
  };
};

async function startWorklet(name: string, options: AudioWorkletNodeOptions) {
  const context = new AudioContext({ sampleRate: SAMPLE_RATE });
  try {
    await context.audioWorklet.addModule('/pcm-worklet.js');
    return { context, node: new AudioWorkletNode(context, name, options) };
  } catch (error) {
    void context.close();
    throw error;
  }
}
