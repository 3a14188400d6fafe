import type { NativeStackScreenProps } from '@react-navigation/native-stack';
import type { RouteParams } from '../../core/navigation/routes';
import { EmptyState, IconButton, Screen, ScreenHeader } from '../../ui';
import { ChatRoom } from './ChatRoom';
import { readRoomParams } from './conversation';

export function ChatRoomScreen({
  navigation,
  route,
}: NativeStackScreenProps<RouteParams, 'ChatRoom'>) {
  const params = readRoomParams(route.params);
  const back = (
    <IconButton
      icon="arrow-left"
      accessibilityLabel="返回"
      onPress={() => (navigation.canGoBack() ? navigation.goBack() : navigation.popTo('MainTabs'))}
    />
  );
  if (!params) {
    return (
      <Screen safeArea={false}>
        <ScreenHeader title="" left={back} />
        <EmptyState title="会话不存在" />
      </Screen>
    );
  }
  const { peer, openAt } = params;
  // The same screen may be sent on to another conversation or message: that is a new room.
  return <ChatRoom key={`${peer.id} ${openAt}`} {...params} backButton={back} />;
}
