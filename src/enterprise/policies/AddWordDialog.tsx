import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { SensitiveWordAction } from '../../im/organizations/records';
import {
  AppModal,
  type AppTheme,
  Button,
  Input,
  Radio,
  useAction,
  useThemedStyles,
} from '../../ui';
import type { DialogProps } from '../parts/DialogFrame';
import { addWord, WORD_ACTIONS } from './sensitiveWords';

/** What was entered stays until it has been added. */
export function AddWordDialog(props: DialogProps & { organizationId: string }) {
  const { visible, organizationId, onClose } = props;
  const styles = useThemedStyles(createStyles);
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
        onChangeText={setText}
        onSubmitEditing={submit}
        containerStyle={styles.field}
        autoFocus
      />
      {WORD_ACTIONS.map(({ value, label }) => (
        <Radio
          key={value}
          label={label}
          checked={value === action}
          onPress={() => setAction(value)}
        />
      ))}
      <View style={styles.buttons}>
        <Button title="取消" type="secondary" containerStyle={styles.button} onPress={onClose} />
        <Button
          title="确定"
          disabled={!word}
          loading={add.isBusy}
          containerStyle={styles.button}
          onPress={submit}
        />
      </View>
    </AppModal>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    field: { marginBottom: spacing.space2 },
    buttons: { flexDirection: 'row', gap: spacing.space3, marginTop: spacing.space2 },
    button: { flex: 1, minWidth: 0 },
  });
