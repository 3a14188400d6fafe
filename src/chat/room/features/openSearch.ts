import { openRoute } from '../../../core/navigation/navigation';
import type { Room } from '../../roomContext';

export const openSearch = ({ peer, title }: Room) =>
  openRoute('Search', { sessionId: peer.id, sessionName: title, isGroup: peer.isGroup });
