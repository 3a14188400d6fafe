import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useYouthModeStore } from '../core/device/youthMode';
import { showAlert } from '../platform/dialogs/alert';
import {
  AppText,
  type AppTheme,
  Button,
  FormColumn,
  GroupedScreen,
  Input,
  useThemedStyles,
} from '../ui';

export function YouthModeScreen() {
  const styles = useThemedStyles(createStyles);
  const [pin, setPin] = useState('');
  const { enabled, enable, disable } = useYouthModeStore();
  const state = enabled ? '已开启' : '未开启';
  const action = enabled ? '关闭青少年模式' : '开启青少年模式';

  const submit = async () => {
    if (!pin) return showAlert('提示', '请输入密码');
    try {
      await (enabled ? disable(pin) : enable(pin));
    } catch (error) {
      return showAlert('错误', error instanceof Error ? error.message : undefined);
    }
    setPin('');
    showAlert('成功', enabled ? '已关闭青少年模式' : '已开启青少年模式');
  };

  return (
    <GroupedScreen safeArea={false}>
      <FormColumn>
        <View style={styles.card}>
          <AppText variant="title2">🛡️ 青少年模式</AppText>
          <AppText tone="secondary">当前状态：{state}</AppText>
        </View>
        <View style={styles.card}>
          <Input
            label={enabled ? '输入密码以关闭青少年模式' : '设置密码以开启青少年模式'}
            placeholder="请输入4-6位数字密码"
            value={pin}
            onChangeText={setPin}
            onSubmitEditing={submit}
            maxLength={6}
            keyboardType="number-pad"
            autoComplete="off"
            password
          />
          <Button size="large" title={action} onPress={submit} />
        </View>
        <View style={styles.card}>
          <AppText variant="headline">功能限制</AppText>
          <AppText tone="secondary">• 无法添加陌生人</AppText>
          <AppText tone="secondary">• 无法访问圈子功能</AppText>
        </View>
      </FormColumn>
    </GroupedScreen>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    card: {
      padding: spacing.space4,
      gap: spacing.space2,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
  });
