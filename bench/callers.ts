/** In the page: people in one call, each with the app's own microphone, socket and player. */
import { FrameSocket } from '../src/calls/audio/FrameSocket';
import { openMicrophone, openPlayer } from '../src/platform/audio/pcm';
import { bytesOf, FRAME_SAMPLES } from '../src/platform/audio/pcm.types';

const SILENCE = bytesOf(new Int16Array(FRAME_SAMPLES));
const CLICK = bytesOf(new Int16Array(FRAME_SAMPLES).fill(20_000));
/** In frames: longer than any delay. */
const CLICK_EVERY = 35;

/** Tells when a click begins to sound, by the clock of the audio thread. */
const EAR = `registerProcessor('ear', class extends AudioWorkletProcessor {
  process([[input = []]]) {
    const isLoud = input.some(sample => sample > 0.2);
    if (isLoud && !this.wasLoud) this.port.postMessage(Date.now());
    this.wasLoud = isLoud;
    return true;
  }
})`;

const wait = (time: number) => new Promise(resolve => setTimeout(resolve, time));

/** The first speaks and the second listens. Resolves with the clicks' delays and the frames' count. */
export async function talk(addresses: string[], { stall }: { stall: number }) {
  const seen = { delays: [] as number[], sent: 0, received: 0 };
  let clickedAt = 0;
  const players = await openPlayers(addresses.length, heardAt =>
    seen.delays.push(heardAt - clickedAt),
  );
  const sockets = addresses.map(
    (address, index) =>
      new FrameSocket({
        address: () => address,
        onAudio(frame) {
          if (index === 1) seen.received += 1;
          players[index]?.enqueue(frame);
        },
        onLost() {},
      }),
  );
  await Promise.all(sockets.map(socket => socket.connect()));
  const closeMicrophone = await openMicrophone(() => {
    const isClick = ++seen.sent % CLICK_EVERY === 0;
    if (isClick) clickedAt = Date.now();
    for (const [index, socket] of sockets.entries()) {
      socket.sendAudioFrame(isClick && index === 0 ? CLICK : SILENCE);
    }
  });

  await wait(1000);
  for (const end = Date.now() + stall; Date.now() < end; );
  await wait(3000);
  seen.delays = [];
  await wait(5000);
  closeMicrophone();
  await wait(300);
  for (const socket of sockets) socket.disconnect();
  for (const player of players) player.close();
  return seen;
}

/** With an ear at the second one's loudspeaker. */
async function openPlayers(count: number, onClick: (heardAt: number) => void) {
  const outputs: GainNode[] = [];
  const { connect } = AudioNode.prototype;
  GainNode.prototype.connect = new Proxy(connect, {
    apply(_, node: GainNode, targets) {
      if (targets[0] instanceof AudioDestinationNode) outputs.push(node);
      return Reflect.apply(connect, node, targets);
    },
  });
  const players = [];
  while (players.length < count) players.push(await openPlayer('call'));
  GainNode.prototype.connect = connect;

  const [, output] = outputs;
  if (!output) throw new Error('Nobody listens');
  const script = new Blob([EAR], { type: 'text/javascript' });
  await output.context.audioWorklet.addModule(URL.createObjectURL(script));
  const ear = new AudioWorkletNode(output.context, 'ear', { numberOfOutputs: 0 });
  ear.port.onmessage = ({ data }) => onClick(data);
  output.connect(ear);
  return players;
}
