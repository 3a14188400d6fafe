import { StyleSheet, View } from 'react-native';
import { localNotifications } from '../../platform/notifications/localNotifications';
import {
  AppText,
  type AppTheme,
  FormColumn,
  GroupedScreen,
  Input,
  ListRow,
  RowSection,
  SettingsSection,
  SwitchRow,
  useThemedStyles,
} from '../../ui';
import { LONGEST_LEAD_TIME } from '../records';
import { useSettingsForm } from './useSettingsForm';

const METHODS = {
  GPS定位打卡: '到达指定位置范围内即可打卡',
  WiFi打卡: '连接指定WiFi时自动识别并打卡',
  快捷打卡: '上班时间首次打开APP时自动完成打卡',
  外勤打卡: '不在打卡范围内时，可申请外勤打卡',
};

export function AttendanceSettingsScreen() {
  const styles = useThemedStyles(createStyles);
  const form = useSettingsForm();
  const isTooLong = Number(form.leadTime) > LONGEST_LEAD_TIME;
  return (
    <GroupedScreen safeArea={false}>
      <FormColumn style={styles.content}>
        <SettingsSection title="快捷打卡">
          <SwitchRow
            label="快捷打卡"
            description="开启后，上班时间首次打开APP时将自动完成打卡"
            value={form.quickClock}
            disabled={form.loading}
            onValueChange={form.setQuickClock}
          />
        </SettingsSection>
        <RowSection title="推送提醒">
          <SwitchRow
            label="上下班提醒"
            description="上下班时间点通过APP推送强提醒，避免忘记打卡"
            value={form.remind}
            disabled={form.loading}
            onValueChange={form.setRemind}
          />
          <View style={styles.leadTime}>
            <View style={styles.row}>
              <AppText style={styles.label}>提前提醒</AppText>
              <Input
                accessibilityLabel="提前提醒"
                inputMode="numeric"
                maxLength={4}
                value={form.leadTime}
                editable={form.remind}
                onChangeText={form.typeLeadTime}
                onBlur={form.leaveLeadTime}
                containerStyle={styles.field}
                inputStyle={styles.digits}
              />
              <AppText tone="secondary">分钟</AppText>
            </View>
            <AppText variant="footnote" tone={isTooLong ? 'danger' : 'tertiary'}>
              设置在打卡时间前多少分钟提醒（0-1440）
            </AppText>
            {!localNotifications.outlastApp && (
              <AppText variant="footnote" tone="tertiary">
                此设备只能在应用保持打开时提醒
              </AppText>
            )}
          </View>
        </RowSection>
        <RowSection title="打卡方式说明">
          {Object.entries(METHODS).map(([title, description]) => (
            <ListRow key={title} title={title} subtitle={description} />
          ))}
        </RowSection>
      </FormColumn>
    </GroupedScreen>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    content: { gap: spacing.space2, padding: spacing.space4, paddingTop: spacing.space1 },
    leadTime: {
      gap: spacing.space1,
      paddingHorizontal: spacing.space4,
      paddingVertical: spacing.space3,
    },
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2, minHeight: 48 },
    label: { flex: 1 },
    field: { width: 80, marginBottom: 0 },
    digits: { textAlign: 'center' },
  });
