import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { latest } from '../../../core/async/latest';
import { explain } from '../../../core/errors';
import { showToast, useAction, useIsOpen } from '../../../ui';
import { groupSquareApi } from '../groupSquareApi';
import { APPLIED, JOIN_FAILURE, joinFromSquare, roomOf } from '../joining';
import { JoinMode, type SquareGroup } from '../records';

/** A group by chance: it is joined at once where anybody may walk in, else shown. */
export function useRandomMatch(joinMode: JoinMode | undefined) {
  const navigation = useNavigation();
  const isOpen = useIsOpen();
  const [state, setState] = useState<'idle' | 'matching' | 'nothingFound'>('idle');
  const [matches] = useState(latest);

  async function join({ groupId, groupName }: SquareGroup, isWanted: () => boolean) {
    const isMember = await joinFromSquare(groupId);
    if (!isMember) showToast(APPLIED);
    else if (isWanted()) navigation.navigate('ChatRoom', roomOf(groupId, groupName));
  }
  // The next match doesn't wait for one that was called off while it joined.
  const joining = useAction(join, { ...JOIN_FAILURE, itemOf: ({ groupId }) => groupId });

  async function match(): Promise<void> {
    const isNewest = matches.begin();
    /** Once it is called off, its reply joins and opens nothing. */
    const isWanted = () => isOpen() && isNewest();
    try {
      const group = await groupSquareApi.match({ joinMode });
      if (!isWanted()) return;
      if (group?.joinMode === JoinMode.direct) {
        // The match goes on showing: who sees nothing happen asks again, and joins a second group.
        await joining.run(group, isWanted);
        if (isWanted()) setState('idle');
        return;
      }
      setState(group ? 'idle' : 'nothingFound');
      if (group) {
        navigation.navigate('GroupSquareDetail', { groupId: group.groupId, fromMatch: true });
      }
    } catch (error) {
      if (!isWanted()) return;
      setState('idle');
      showToast(explain(error, '网络异常，请稍后重试'));
    }
  }

  function close(): void {
    matches.cancel();
    setState('idle');
  }

  return { state, start: () => setState('matching'), match, close };
}
