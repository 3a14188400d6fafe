import { PermissionRefusedError } from '../privacy/permissions.types';
import { JitterBuffer } from './jitterBuffer';
import { type OpenMicrophone, type OpenPlayer, SAMPLE_RATE, samplesOf } from './pcm.types';

/** A computer has no earpiece, so the page plays one by speaking softly. */
const EARPIECE_VOLUME = 0.5;

export const openMicrophone: OpenMicrophone = async onFrame => {
  let stream = await openStream();
  let source: MediaStreamAudioSourceNode | undefined;
  const closing = new AbortController();
  const stop = () => {
    for (const track of stream.getTracks()) track.stop();
    source?.disconnect();
  };
  try {
    const { node, context, close } = await startWorklet('microphone', {
      numberOfOutputs: 0,
      channelCount: 1,
      channelCountMode: 'explicit',
    });
    node.port.onmessage = ({ data }) => onFrame(new Uint8Array(data));
    const listen = () => {
      source = context.createMediaStreamSource(stream);
      source.connect(node);
      for (const track of stream.getTracks()) track.onended = openNext;
    };
    /** A headset was taken off: there is another microphone by now, or when it is put on again. */
    const openNext = async () => {
      const { signal } = closing;
      stop();
      try {
        stream = await openStream();
        if (signal.aborted) stop();
        else listen();
      } catch {
        const { mediaDevices } = navigator;
        mediaDevices.addEventListener('devicechange', openNext, { once: true, signal });
      }
    };
    listen();
    return () => {
      closing.abort();
      stop();
      close();
    };
  } catch (error) {
    stop();
    throw error;
  }
};

const openStream = () =>
  navigator.mediaDevices.getUserMedia({ audio: true }).catch(error => {
    throw error.name === 'NotAllowedError' ? new PermissionRefusedError() : error;
  });

export const openPlayer: OpenPlayer = async kind => {
  const { node, context, close } = await startWorklet('player', { outputChannelCount: [1] });
  let count = 0;
  const jitter = new JitterBuffer(kind, frame => {
    const id = String(++count);
    node.port.postMessage({ id, samples: samplesOf(frame) });
    return { id, withdraw: () => node.port.postMessage({ withdraw: id }) };
  });
  node.port.onmessage = ({ data }) => jitter.played(data);
  const volume = new GainNode(context);
  const route = new GainNode(context, { gain: kind === 'call' ? EARPIECE_VOLUME : 1 });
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
      close();
    },
  };
};

async function startWorklet(name: string, options: AudioWorkletNodeOptions) {
  const context = new AudioContext({ sampleRate: SAMPLE_RATE });
  try {
    await context.audioWorklet.addModule('/pcm-worklet.js');
    const node = new AudioWorkletNode(context, name, options);
    /** Chromium frees a closed context only if its processor has ended before. */
    const close = () => {
      node.port.postMessage('end');
      node.port.close();
      setTimeout(() => context.close(), 100);
    };
    return { context, node, close };
  } catch (error) {
    void context.close();
    throw error;
  }
}
