import { View } from 'react-native';
import { AppText, useAppTheme } from '../ui';
import { Icon } from '../ui/icons/Icon';

export function NoRecords() {
  const { colors, spacing } = useAppTheme();
  return (
    <View style={{ alignItems: 'center', gap: spacing.space2, padding: spacing.space6 }}>
      <Icon name="clock-outline" size={32} color={colors.icon.disabled} />
      <AppText variant="subhead" tone="tertiary">
        暂无打卡记录
      </AppText>
    </View>
  );
}
