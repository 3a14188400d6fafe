/** The buttons at the right of the room's header. */

import { openRoute } from '../../core/navigation/navigation';
import { isAiAssistantRole } from '../../im/people/bots';
import { findFriend, isBot } from '../../im/people/friendStore';
import type { IconName } from '../../ui/icons/Icon';
import type { Room } from '../roomContext';

interface HeaderButton {
  label: string;
  icon: IconName;
  isOffered(room: Room): boolean;
  run(room: Room): unknown;
}

export const HEADER_BUTTONS: readonly HeaderButton[] = [
  {
    label: '任务',
    icon: 'format-list-checks',
    isOffered: ({ peer }) => !peer.isGroup && isAiAssistantRole(findFriend(peer.id)?.roleId),
    run: () => openRoute('AssistantTaskList', {}),
  },
  {
    label: '更多',
    icon: 'dots-horizontal',
    isOffered: ({ peer }) => peer.isGroup || !isBot(peer.id),
    run: ({ peer }) =>
      peer.isGroup
        ? openRoute('GroupInfo', { groupId: peer.id })
        : openRoute('UserProfile', { userId: peer.id }),
  },
];
