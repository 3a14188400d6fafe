import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type AppTheme, Button, Input, useThemedStyles } from '../../../ui';
import { linkAddressOf } from './entries';

interface Props {
  /** Of the link at the selection, if there is one. */
  address?: string;
  /** An empty address removes the link. */
  onApply(address: string): void;
  onCancel(): void;
}

export function LinkForm({ address, onApply, onCancel }: Props) {
  const styles = useThemedStyles(createStyles);
  const [typed, setTyped] = useState(address ?? '');
  const [error, setError] = useState('');
  const submit = () => {
    const checked = linkAddressOf(typed);
    if (checked === undefined) setError('请输入有效的链接地址');
    else onApply(checked);
  };

  return (
    <View style={styles.form}>
      <Input
        accessibilityLabel="链接地址"
        placeholder="https://"
        value={typed}
        error={error}
        onChangeText={setTyped}
        onSubmitEditing={submit}
        autoCapitalize="none"
        autoCorrect={false}
        keyboardType="url"
        autoFocus
      />
      <View style={styles.buttons}>
        <Button title="确定" accessibilityLabel="确定链接" size="small" onPress={submit} />
        {address !== undefined && (
          <Button
            title="移除"
            accessibilityLabel="移除链接"
            type="secondary"
            size="small"
            onPress={() => onApply('')}
          />
        )}
        <Button title="取消" type="ghost" size="small" onPress={onCancel} />
      </View>
    </View>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    form: { padding: spacing.space3 },
    buttons: { flexDirection: 'row', gap: spacing.space2 },
  });
