import { useNavigation } from '@react-navigation/native';
import { useEffect, useMemo } from 'react';
import type { ScreenProps } from '../../core/navigation/routes';
import { IconButton } from '../../ui';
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
  const navigation = useNavigation();
  const peer = useMemo(() => ({ id, isGroup }), [id, isGroup]);
  useEffect(() => {
    if (incomingShareTaskId) void sendShare(incomingShareTaskId, peer);
  }, [incomingShareTaskId, peer]);
  const back = (
    <IconButton icon="arrow-left" accessibilityLabel="返回" onPress={() => navigation.goBack()} />
  );
  // The same screen may be sent on to another conversation or message: that is a new room.
  return (
    <ChatRoom
      key={`${id} ${openAt}`}
      peer={peer}
      name={name}
      openAt={openAt}
      locationData={locationData}
      backButton={back}
    />
  );
}
