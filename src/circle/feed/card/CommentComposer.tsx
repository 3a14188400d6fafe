import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type CircleComment, LONGEST_COMMENT } from '../../../im/circle/records';
import { rememberFocus } from '../../../platform/input/focus';
import { Button, Input, useAction, useDismiss } from '../../../ui';
import { spacing } from '../../../ui/theme/theme';

interface Props {
  text: string;
  answered: CircleComment | undefined;
  onChangeText(text: string): void;
  send(content: string): Promise<void>;
  onClose(): void;
}

export function CommentComposer({ text, answered, onChangeText, send, onClose }: Props) {
  const sending = useAction(send, { failureTitle: '评论失败', failure: '请稍后重试' });
  useDismiss(true, onClose);
  // Read before the field takes it: it goes back to what has opened the composer.
  const [returnFocus] = useState(rememberFocus);
  useEffect(() => returnFocus, [returnFocus]);
  const submit = () => {
    if (text.trim()) void sending.run(text.trim());
  };
  return (
    <View style={styles.row}>
      <Input
        autoFocus
        blurOnSubmit={false}
        accessibilityLabel="评论内容"
        placeholder={answered ? `回复 ${answered.user.name}` : '写评论…'}
        returnKeyType="send"
        containerStyle={styles.field}
        maxLength={LONGEST_COMMENT}
        // It closes once the comment is stored, and with it would go what was written meanwhile.
        editable={!sending.isBusy}
        value={text}
        onChangeText={onChangeText}
        onSubmitEditing={submit}
      />
      <Button
        title="发送"
        accessibilityLabel={answered ? '发送回复' : '发送评论'}
        containerStyle={styles.send}
        loading={sending.isBusy}
        onPress={submit}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: spacing.space2 },
  field: { flex: 1, marginBottom: 0 },
  send: { minWidth: 72 },
});
