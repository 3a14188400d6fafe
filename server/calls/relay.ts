/** Carries the sound of audio calls. */
import type { Context } from '../context';
import { hearFrames, lastPartOf, sendAudio, signedInUser } from '../frames';
import type { Sockets } from '../http';
import type { Calls } from './calls';
import { Mixer, type Seat } from './mixer';

export function relaySockets({ accounts }: Context, calls: Calls): Sockets {
  const mixers = new Map<string, Mixer>();
  return {
    '/voice/call/'(socket, query, path) {
      const callId = lastPartOf(path);
      const userId = signedInUser(socket, query, accounts);
      if (!userId || !calls.admit(socket, callId, userId, 'audio')) return;

      const mixer = mixers.get(callId) ?? new Mixer();
      mixers.set(callId, mixer);
      const takesPart = () => calls.takesPart(socket, callId, userId);
      const seat: Seat = { hear: frame => takesPart() && sendAudio(socket, frame) };
      mixer.join(seat);
      hearFrames(socket, { onAudio: frame => takesPart() && mixer.speak(seat, frame) });
      socket.on('close', () => {
        mixer.leave(seat);
        if (mixer.isEmpty) mixers.delete(callId);
      });
    },
  };
}
