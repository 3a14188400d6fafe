/** Gives a page a mouth that sings one pitch, and an ear at its loudspeaker. The app knows of neither. */

interface Probe {
  isSinging: boolean;
  /** In decibels: above −50 is heard, below −70 is not. */
  loudness(pitch: number): number;
  /** Microphones and cameras that are on. */
  liveTracks(): number;
  /** Takes them all away. Others can be opened. */
  unplug(): void;
}

declare global {
  var probe: Probe;
}

export const FAKE_DEVICES = [
  '--use-fake-device-for-media-stream',
  '--use-fake-ui-for-media-stream',
  // A machine without a network has no other address.
  '--allow-loopback-in-peer-connection',
];

/** Runs in the page. */
export function soundProbe(pitch: number): void {
  const tracks: MediaStreamTrack[] = [];
  const live = () => tracks.filter(track => track.readyState === 'live');
  const { mediaDevices } = navigator;
  const getUserMedia = mediaDevices.getUserMedia.bind(mediaDevices);
  mediaDevices.getUserMedia = async wanted => {
    let stream = wanted?.audio ? undefined : await getUserMedia(wanted);
    if (!stream) {
      const context = new AudioContext();
      const mouth = context.createMediaStreamDestination();
      const tone = new OscillatorNode(context, { frequency: pitch });
      const volume = new GainNode(context, { gain: 0 });
      setInterval(() => volume.gain.setValueAtTime(probe.isSinging ? 0.2 : 0, 0), 50);
      tone.connect(volume).connect(mouth);
      tone.start();
      stream = mouth.stream;
    }
    tracks.push(...stream.getTracks());
    return stream;
  };

  let ear: AnalyserNode | undefined;
  GainNode.prototype.connect = new Proxy(GainNode.prototype.connect, {
    apply(connect, node: GainNode, targets) {
      if (targets[0] instanceof AudioDestinationNode) {
        ear = new AnalyserNode(node.context, { smoothingTimeConstant: 0 });
        Reflect.apply(connect, node, [ear]);
      }
      return Reflect.apply(connect, node, targets);
    },
  });

  globalThis.probe = {
    isSinging: true,
    liveTracks: () => live().length,
    unplug() {
      for (const track of live()) {
        track.stop();
        track.dispatchEvent(new Event('ended'));
      }
    },
    loudness(heard) {
      if (ear?.context.state !== 'running') return -200;
      const bins = new Float32Array(ear.frequencyBinCount);
      ear.getFloatFrequencyData(bins);
      return Math.max(-200, bins[Math.round((heard * ear.fftSize) / ear.context.sampleRate)] ?? 0);
    },
  };
}
