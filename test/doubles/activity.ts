/** The app in front or in the background, as the test says. */
import type { ActivityState, AppActivity } from '../../src/platform/system/activity.types';

let state: ActivityState = 'active';
const listeners = new Set<(state: ActivityState) => void>();

export const appActivity: AppActivity = {
  current: () => state,
  subscribe(listener) {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  },
};

export function setActivity(next: ActivityState): void {
  state = next;
  for (const listener of listeners) listener(next);
}
