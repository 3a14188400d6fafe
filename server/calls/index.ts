/** Voice and video calls. */
import type { Context } from '../context';
import type { Feature } from '../feature';
import { createCalls } from './calls';
import { relaySockets } from './relay';
import { callHandlers } from './signals';
import { videoRooms } from './videoRooms';

export function calls(context: Context): Feature {
  const running = createCalls(context);
  const { api, sockets } = videoRooms(context, running);
  return {
    api,
    commands: callHandlers(context, running),
    sockets: { ...sockets, ...relaySockets(context, running) },
    stop: running.stop,
  };
}
