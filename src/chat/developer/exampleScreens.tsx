/** Examples of messages as the chat draws them, with the data that they are made of. */
import { useState } from 'react';
import { FlatList, StyleSheet } from 'react-native';
import { showAlert } from '../../platform/dialogs/alert';
import { clipboard } from '../../platform/sharing/clipboard';
import { AppText, type AppTheme, GroupedScreen, useThemedStyles } from '../../ui';
import { allFeishuMessageExamples } from './cardExamples';
import { ExampleCard } from './ExampleCard';
import { buildMessageExampleJson, type MessageExampleItem } from './example';
import { allMallMessageExamples } from './mallExamples';
import { messageExamples } from './messageExamples';

/**
 * Lists example messages and lets the reader copy the JSON of one. The screens differ only in the
 * array that they hand to `Examples`, which remembers the item last copied and tells each
 * `ExampleCard` whether it is that one.
 */
export const MessageExampleScreen = () => <Examples examples={messageExamples} />;
export const FeishuMessageExampleScreen = () => <Examples examples={allFeishuMessageExamples} />;
export const MallMessageExampleScreen = () => <Examples examples={allMallMessageExamples} />;

/**
 * In milliseconds.
 */
const COPIED_FOR = 1500;

function Examples({ examples }: { examples: readonly MessageExampleItem[] }) {
  const styles = useThemedStyles(createStyles);
  const [copied, setCopied] = useState<MessageExampleItem>();
  const copy = async (example: MessageExampleItem) => {
    try {
      // Awaited, so that the item is marked only once the text has been set; a rejection skips the
      // mark and leads to the alert.
      await clipboard.setText(buildMessageExampleJson(example));
      setCopied(example);
      // Clears the mark only if it still belongs to this example. Copy A at 0 ms and B at 1000 ms:
      // at 1500 ms A's timer finds B and leaves it, and B's own timer clears it at 2500 ms.
      setTimeout(() => setCopied(shown => (shown === example ? undefined : shown)), COPIED_FOR);
    } catch {
      showAlert('复制失败', '无法复制到剪贴板');
    }
  };
  return (
    <GroupedScreen safeArea={false}>
      <FlatList
        data={examples}
        keyExtractor={({ label }) => label}
        // All at once, so that none forgets that it was opened or filled in.
        initialNumToRender={examples.length}
        extraData={copied}
        renderItem={({ item }) => (
          <ExampleCard example={item} isCopied={item === copied} onCopy={() => copy(item)} />
        )}
        ListHeaderComponent={
          <AppText variant="footnote" tone="tertiary">
            共 {examples.length} 个示例
          </AppText>
        }
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.content}
      />
    </GroupedScreen>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    content: { gap: spacing.space3, padding: spacing.space3, paddingBottom: spacing.space10 },
  });
