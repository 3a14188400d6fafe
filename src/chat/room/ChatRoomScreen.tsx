import { useEffect, useMemo } from 'react';
import type { ScreenProps } from '../../core/navigation/routes';
import { sendShare } from '../share/sendShare';
import { ChatRoom } from './ChatRoom';

export function ChatRoomScreen({
  sessionId: id,
  isGroup = false,
  name = '',
  scrollToMessageId: openAt,
  locationData,
  incomingShareTaskId,
}: ScreenProps<'ChatRoom'>) {
  const peer = useMemo(() => ({ id, isGroup }), [id, isGroup]);
  useEffect(() => {
    if (incomingShareTaskId) void sendShare(incomingShareTaskId, peer);
  }, [incomingShareTaskId, peer]);
  // The same screen may be sent on to another conversation or message: that is a new room.
  return (
    <ChatRoom
      key={`${id} ${openAt}`}
      peer={peer}
      name={name}
      openAt={openAt}
      locationData={locationData}
    />
  );
}
