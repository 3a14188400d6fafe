import { useAuthStore } from '../../auth/authStore';
import { logError } from '../../core/log';
import { explain } from '../../im/explain';
import { useGroupStore } from '../../im/groups/groupStore';
import { useMessageStore } from '../../im/messages/messageStore';
import { showAlert } from '../../platform/screen/alert';
import { clipboard } from '../../platform/system/clipboard';
import type { MessageOperations } from '../controller/openConversation';
import type { DisplayMessage } from '../displayMessage';
import { MessageActionSheet } from '../messages/MessageActionSheet';
import type { Frame } from '../messages/popoverPlacement';
import { withQuote } from './draft';
import { changeDraft } from './drafts';
import { canRecall, copiedText, quotedName } from './messageActions';

export interface MenuTarget {
  message: DisplayMessage;
  frame: Frame;
}

interface Props extends Pick<MessageOperations, 'recall' | 'remove'> {
  conversationId: string;
  /** Whose menu is open. */
  target: MenuTarget | null;
  onClose(): void;
  /** A few words on what was done. */
  onNotice(text: string): void;
}

export function MessageMenu(props: Props) {
  const { conversationId, target, onClose, onNotice, recall, remove } = props;

  const copy = async (message: DisplayMessage) => {
    const text = copiedText(message);
    if (text === null) return showAlert('提示', '该类型消息暂不支持复制');
    try {
      await clipboard.setText(text);
      onNotice('已复制');
    } catch {
      onNotice('复制失败');
    }
  };
  const quote = (message: DisplayMessage) => {
    const { user } = useAuthStore.getState();
    const members = useGroupStore.getState().groupMembers[conversationId] ?? [];
    changeDraft(conversationId, draft =>
      withQuote(draft, message, quotedName(message, { user, members })),
    );
  };

  const closing = (action: (message: DisplayMessage) => void) => (message: DisplayMessage) => {
    onClose();
    action(message);
  };
  if (!target) return null;
  // Taken away at once rather than faded out: the input may have the focus next.
  return (
    <MessageActionSheet
      visible
      message={target.message}
      position={target.frame}
      showRecall={canRecall(target.message, Date.now())}
      onClose={onClose}
      onCopy={closing(copy)}
      onRecall={closing(({ id }) =>
        recall(id).catch(error =>
          showAlert('撤回消息失败', explain(error, '网络异常，请稍后重试')),
        ),
      )}
      onDelete={closing(({ id }) =>
        showAlert('确定删除该消息吗？', '', [
          { text: '取消', style: 'cancel' },
          {
            text: '确定',
            style: 'destructive',
            onPress: () =>
              remove([id]).catch(error => logError('[ChatRoom] deleteMessage error:', error)),
          },
        ]),
      )}
      onQuote={closing(quote)}
      onMultiSelect={closing(({ id }) => useMessageStore.getState().enterMultiSelect(id))}
    />
  );
}
