import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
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
  /** Grows when a match is called off: its reply then joins and opens nothing. */
  const generation = useRef(0);

  const join = ({ groupId }: SquareGroup, _isWanted: () => boolean) => joinFromSquare(groupId);
  const joining = useAction(join, {
    ...JOIN_FAILURE,
    onDone(isMember, { groupId, groupName }, isWanted) {
      if (!isMember) showToast(APPLIED);
      else if (isWanted()) navigation.navigate('ChatRoom', roomOf(groupId, groupName));
    },
  });

  async function match(): Promise<void> {
    const own = generation.current;
    const isWanted = () => isOpen() && own === generation.current;
    try {
      const group = await groupSquareApi.match({ joinMode });
      if (!isWanted()) return;
      const isOpenToAll = group?.joinMode === JoinMode.direct;
      // It goes on showing: who sees nothing happen asks again, and joins a second group.
      if (isOpenToAll) await joining.run(group, isWanted);
      if (!isWanted()) return;
      setState(group ? 'idle' : 'nothingFound');
      if (group && !isOpenToAll) {
        navigation.navigate('GroupSquareDetail', { groupId: group.groupId, fromMatch: true });
      }
    } catch (error) {
      if (!isWanted()) return;
      setState('idle');
      showToast(explain(error, '网络异常，请稍后重试'));
    }
  }

  function close(): void {
    generation.current += 1;
    setState('idle');
  }

  return { state, start: () => setState('matching'), match, close };
}
