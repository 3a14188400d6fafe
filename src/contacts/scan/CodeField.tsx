import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type AppTheme, Button, Input, useThemedStyles } from '../../ui';

/** For a code that is at hand as text. */
export function CodeField({ onSubmit }: { onSubmit(text: string): void }) {
  const styles = useThemedStyles(createStyles);
  const [text, setText] = useState('');
  const submit = () => onSubmit(text.trim());
  return (
    <View style={styles.card}>
      <Input
        accessibilityLabel="请输入二维码内容"
        placeholder="请输入二维码内容"
        value={text}
        onChangeText={setText}
        onSubmitEditing={submit}
        returnKeyType="go"
        autoCapitalize="none"
        autoCorrect={false}
        autoFocus
        containerStyle={styles.field}
      />
      <Button title="确定" onPress={submit} />
    </View>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    card: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space2,
      marginHorizontal: spacing.space4,
      padding: spacing.space2,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
    field: { flex: 1, marginBottom: 0 },
  });
