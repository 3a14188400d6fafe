import { PermissionRefusedError } from '../privacy/permissions.types';
import { JitterBuffer } from './jitterBuffer';
import { type OpenMicrophone, type OpenPlayer, SAMPLE_RATE, samplesOf } from './pcm.types';

/** A computer has no earpiece, so the page plays one by speaking softly. */
const EARPIECE_VOLUME = 0.5;

export const openMicrophone: OpenMicrophone = async onFrame => {
  let stream = await openStream();
  let isClosed = false;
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
    const listen = () => {
      context.createMediaStreamSource(stream).connect(node);
      for (const track of stream.getTracks()) track.onended = openNext;
    };
    /** A headset was taken off: there is another microphone by now, or when it is put on again. */
    const openNext = async () => {
      if (isClosed) return;
      try {
        stream = await openStream();
        if (isClosed) stopTracks();
        else listen();
      } catch {
        navigator.mediaDevices.addEventListener('devicechange', openNext, { once: true });
      }
    };
    listen();
    return () => {
      isClosed = true;
      stopTracks();
      node.port.close();
      void context.close();
    };
  } catch (error) {
    stopTracks();
    throw error;
  }
};

const openStream = () =>
  navigator.mediaDevices.getUserMedia({ audio: true }).catch(error => {
    throw error.name === 'NotAllowedError' ? new PermissionRefusedError() : error;
  });

export const openPlayer: OpenPlayer = async kind => {
  const { node, context } = await startWorklet('player', { outputChannelCount: [1] });
  let count = 0;
  const jitter = new JitterBuffer(kind, frame => {
    const id = String(++count);
    node.port.postMessage({ id, samples: samplesOf(frame) });
    return { id, withdraw: () => node.port.postMessage({ withdraw: id }) };
  });
  node.port.onmessage = ({ data }) => jitter.played(data);
  const volume = new GainNode(context);
  const route = new GainNode(context, { gain: EARPIECE_VOLUME });
  node.connect(volume).connect(route).connect(context.destination);
  return {
    enqueue: frame => frame.length > 1 && jitter.add(frame),
    clear() {
      jitter.clear();
      node.port.postMessage({});
    },
    setVolume(value) {
      volume.gain.value = value;
    },
    setLoudspeaker(isOn) {
      route.gain.value = isOn ? 1 : EARPIECE_VOLUME;
    },
    close() {
      jitter.clear();
      void context.close();
    },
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
