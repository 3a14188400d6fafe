import { useNavigation } from '@react-navigation/native';
import { RefusedError } from '../core/errors';
import { useCsStore } from '../im/customerService/csStore';
import { ListRow, useAction } from '../ui';
import { Icon } from '../ui/icons/Icon';

const FAILURE = '客服会话开通失败，请稍后重试';

/** Opens a session with customer service, and the conversation in which it takes place. */
export function ContactServiceRow() {
  const navigation = useNavigation();
  const enter = useAction(
    async () => {
      const sessionId = await useCsStore.getState().entry();
      if (sessionId === null) throw new RefusedError(FAILURE);
      return { sessionId, name: useCsStore.getState().botName || '澄语客服' };
    },
    { failure: FAILURE, hasNotice: true, onDone: chat => navigation.navigate('ChatRoom', chat) },
  );
  return (
    <ListRow
      title="联系客服"
      subtitle="没有找到答案？在线咨询澄语客服"
      leading={<Icon name="headset" />}
      onPress={() => void enter.run()}
    />
  );
}
