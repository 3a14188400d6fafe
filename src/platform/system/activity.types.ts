import type { Unsubscribe } from '../unsubscribe';

export type ActivityState = 'active' | 'inactive' | 'background';

export interface AppActivity {
  current(): ActivityState;
  subscribe(listener: (state: ActivityState) => void): Unsubscribe;
}
