/** The buttons at the right of the room's header. */
import type { IconName } from '../../ui/icons/Icon';
import type { Room } from '../roomContext';

interface HeaderButton {
  label: string;
  icon: IconName;
  isOffered(room: Room): boolean;
  run(room: Room): unknown;
}

export const HEADER_BUTTONS: readonly HeaderButton[] = [];
