import type { NavigationAction, Router, StackNavigationState } from '@react-navigation/native';
import type { RouteParams } from '../../core/navigation/routes';

const LEAVING = new Set(['GO_BACK', 'POP', 'POP_TO', 'POP_TO_TOP', 'REPLACE']);
const LEADING_ON = new Set(['NAVIGATE', 'PUSH']);

type State = StackNavigationState<RouteParams>;

/**
 * A screen leaves as if it were in front, and what has opened above it stays: it may finish long
 * after a banner has led somewhere else. It opens nothing over that either, and one that has left
 * closes nothing more. The back key speaks for no screen and closes the one in front.
 */
export const leavesOnlyItself = <Action extends NavigationAction>({
  getStateForAction,
}: Router<State, Action>): Partial<Router<State, Action>> => ({
  getStateForAction(state, action, options) {
    const place = state.routes.findIndex(({ key }) => key === action.source);
    if (LEADING_ON.has(action.type) && place >= 0 && place < state.index) return state;
    if (!action.source || !LEAVING.has(action.type)) {
      return getStateForAction(state, action, options);
    }
    if (place < 0) return state;
    const above = state.routes.slice(place + 1);
    const inFront = { ...state, routes: state.routes.slice(0, place + 1), index: place };
    const left = getStateForAction(inFront, action, options);
    if (left?.stale !== false) return left;
    const routes = [...left.routes, ...above];
    return { ...left, routes, index: routes.length - 1 };
  },
});
