import { useState } from 'react';
import { ScrollView } from 'react-native';
import { LONGEST_NAME } from '../../core/textLimits';
import type { SensitiveWordAction } from '../../im/organizations/records';
import { Answers, AppModal, Input, Radio, useAction, useAppTheme } from '../../ui';
import type { DialogProps } from '../parts/DialogFrame';
import { addWord, WORD_ACTIONS } from './sensitiveWords';

/** What was entered stays until it has been added. */
export function AddWordDialog(props: DialogProps & { organizationId: string }) {
  const { visible, organizationId, onClose } = props;
  const { spacing } = useAppTheme();
  const [text, setText] = useState('');
  const [action, setAction] = useState<SensitiveWordAction>('LOG');
  const add = useAction(addWord, {
    failure: '添加失败',
    onDone() {
      onClose();
      setText('');
      setAction('LOG');
    },
  });
  const word = text.trim();
  const submit = () => word && add.run(organizationId, word, action);

  return (
    <AppModal visible={visible} title="添加敏感词" onClose={onClose}>
      <Input
        accessibilityLabel="输入敏感词"
        placeholder="输入敏感词"
        value={text}
        maxLength={LONGEST_NAME}
        onChangeText={setText}
        onSubmitEditing={submit}
        containerStyle={{ marginBottom: spacing.space2 }}
        autoFocus
      />
      <ScrollView keyboardShouldPersistTaps="handled">
        {WORD_ACTIONS.map(({ value, label }) => (
          <Radio
            key={value}
            label={label}
            checked={value === action}
            onPress={() => setAction(value)}
          />
        ))}
      </ScrollView>
      <Answers disabled={!word} loading={add.isBusy} onConfirm={submit} onCancel={onClose} />
    </AppModal>
  );
}
