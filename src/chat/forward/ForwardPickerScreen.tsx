import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { withEmojiCharacters } from '../../core/messages/content';
import { summarizeMessage } from '../../core/messages/summary';
import type { ScreenProps } from '../../core/navigation/routes';
import { FriendPicker } from '../../people/PersonPicker';
import type { Person } from '../../people/person';
import { showAlert } from '../../platform/screen/alert';
import {
  AboveKeyboard,
  ActionBar,
  AppText,
  Button,
  Empty,
  Screen,
  showToast,
  useAction,
} from '../../ui';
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
      if (!navigation.isFocused()) return showToast(done);
      showAlert('已发送', done);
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
          placeholder="搜索好友"
          empty={<Empty title="暂无好友" />}
        />
        <ActionBar>
          <View style={styles.row}>
            <View style={styles.texts}>
              <AppText variant="bodyMedium" aria-live="polite">
                {selected.length > 0 ? `已选 ${selected.length} 个会话` : '未选择会话'}
              </AppText>
              <AppText variant="footnote" tone="tertiary" numberOfLines={1}>
                {only ? withEmojiCharacters(summarizeMessage(only)) : `${messages.length} 条消息`}
              </AppText>
            </View>
            <Button
              title={send.isBusy ? '发送中...' : '确定'}
              disabled={selected.length === 0}
              loading={send.isBusy}
              onPress={() => send.run(selected)}
            />
          </View>
        </ActionBar>
      </AboveKeyboard>
    </Screen>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1 },
});
