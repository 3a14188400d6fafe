/** Takes what other apps share, and asks the user where it shall go. */
import {
  getCurrentRouteSnapshot,
  hasRoute,
  navigateToIncomingShare,
  subscribeNavigationReady,
  subscribeNavigationState,
} from '../../core/navigation/navigation';
import { closeDialogs } from '../../platform/dialogs/turns';
import { onShared } from '../../platform/sharing/sharedContent';
import { appActivity } from '../../platform/system/activity';
import { receiveShare } from './receiveShare';
import { sendShare } from './sendShare';
import { useIncomingShareStore } from './shareStore';

/** For as long as somebody is signed in. Gives the function that ends it. */
export function startIncomingShares(): () => void {
  /** The task that the picker has been opened for: the user who left it is not asked again. */
  let offered: string | undefined;
  const offer = () => {
    const { activeTask, isSending } = useIncomingShareStore.getState();
    if (!activeTask || isSending || activeTask.id === offered) return;
    if (!hasRoute('ShareConversationPicker')) return;
    const { id, source, status, target } = activeTask;
    offered = id;
    // A reload has cut it off.
    if (!source && status === 'confirmed' && target)
      void sendShare(id, { id: target.id, isGroup: target.type === 'group' });
    else void closeDialogs().then(() => navigateToIncomingShare(id));
  };
  const load = () => void useIncomingShareStore.getState().loadPendingTask();

  const stops = [
    useIncomingShareStore.subscribe(offer),
    subscribeNavigationReady(offer),
    subscribeNavigationState(offer),
    appActivity.subscribe(state => state === 'active' && load()),
    onShared(async share => {
      if (!(await receiveShare(share))) return;
      // A share that was left unfinished stands in its way: that one is asked about again, if it isn't
      // just now.
      if (getCurrentRouteSnapshot()?.name !== 'ShareConversationPicker') offered = undefined;
      load();
    }),
  ];
  load();
  return () => {
    for (const stop of stops) stop();
  };
}
