import { AppState } from 'react-native';
import type { ActivityState, AppActivity } from './activity.types';

/** Anything that is not in front, such as the first moments before the system says, is background. */
const stateOf = (status: string | null | undefined): ActivityState =>
  status === 'active' || status === 'inactive' ? status : 'background';

export const appActivity: AppActivity = {
  current: () => stateOf(AppState.currentState),
  subscribe(listener) {
    const subscription = AppState.addEventListener('change', status => listener(stateOf(status)));
    return () => subscription.remove();
  },
};
