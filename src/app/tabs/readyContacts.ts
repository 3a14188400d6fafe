import { useFriendStore } from '../../im/people/friendStore';
import { peopleOfFriends } from '../../people/person';
import { toContacts } from '../../people/sections';
import { whenIdle } from '../idle';

/** Orders the friends while the app is idle, so that a tab with thousands opens at once. */
export function keepContactsReady(): () => void {
  const prepare = () =>
    whenIdle(() => toContacts(peopleOfFriends(useFriendStore.getState().friends)));
  let cancel = prepare();
  const unsubscribe = useFriendStore.subscribe((now, before) => {
    if (now.friends === before.friends) return;
    cancel();
    cancel = prepare();
  });
  return () => {
    unsubscribe();
    cancel();
  };
}
