import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { withEmojiCharacters } from '../../core/messages/content';
import { retellMessage } from '../../core/messages/summary';
import type { ScreenProps } from '../../core/navigation/routes';
import { FriendPicker } from '../../people/FriendPicker';
import type { Person } from '../../people/person';
import { SendToBar } from '../../people/SendToBar';
import { showAlert } from '../../platform/dialogs/alert';
import { AboveKeyboard, Empty, Screen, showToast, useAction } from '../../ui';
import { createForward, FORWARD_FAILED } from './forwarding';
import type { ForwardParams } from './forwardParams';

export function ForwardMessageScreen(params: ScreenProps<'ForwardMessage'>) {
  const { messageId: id, messageContent: content, messageType: type = 'text', extra } = params;
  const message = { id, content, type, extra, timestamp: params.timestamp ?? Date.now() };
  return <ForwardPickerScreen mode="individual" messages={[message]} />;
}

export function ForwardPickerScreen({ mode, messages }: ForwardParams) {
  const navigation = useNavigation();
  const [selected, setSelected] = useState<Person[]>([]);
  const [forward] = useState(() => createForward({ mode, messages }));
  const send = useAction(
    async (friends: readonly Person[]) => {
      await forward(friends);
      const done = `已转发给 ${friends.length} 个会话`;
      // Without a network it may have taken minutes, and the user be somewhere else.
      if (navigation.isFocused()) showAlert('已发送', done);
      else showToast(done);
      navigation.goBack();
    },
    { failureTitle: '转发失败', failure: FORWARD_FAILED },
  );

  const only = messages.length === 1 && mode === 'individual' ? messages[0] : undefined;
  return (
    <Screen safeArea={false}>
      <AboveKeyboard>
        <FriendPicker
          selected={selected}
          onChange={setSelected}
          empty={<Empty title="暂无好友" />}
        />
        <SendToBar
          count={selected.length}
          detail={only ? withEmojiCharacters(retellMessage(only)) : `${messages.length} 条消息`}
          label="确定"
          isBusy={send.isBusy}
          onSend={() => send.run(selected)}
        />
      </AboveKeyboard>
    </Screen>
  );
}
