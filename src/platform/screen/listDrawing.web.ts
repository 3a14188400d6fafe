// @ts-expect-error The package has no types, and those of react-native don't know this part of it.
import { InteractionManager } from 'react-native-web';

/** Milliseconds of work at a stretch: half a frame. */
const DEADLINE = 8;

/**
 * Lists draw their further rows when the browser is idle, which on a busy machine may be never.
 * Given a deadline, they wait for a timer instead.
 */
export function keepListsDrawing(): void {
  InteractionManager.setDeadline(DEADLINE);
}
