import { useQuery } from '@tanstack/react-query';
import { StyleSheet, View } from 'react-native';
import {
  AppText,
  type AppTheme,
  Button,
  confirm,
  Divider,
  ListRow,
  SettingsSection,
  Toggle,
  useAction,
  useAppTheme,
  useThemedStyles,
} from '../../../ui';
import { Icon } from '../../../ui/icons/Icon';
import { attendanceApi } from '../../attendanceApi';
import { clockConfigQuery, refreshed, reloadGroups } from '../queries';
import { type AttendanceGroup, lacksPlace } from '../records';
import { describeGroup } from './groupForm';

interface GroupCardProps {
  group: AttendanceGroup;
  onOpen(sheet: 'rules' | 'clockMethods' | 'members' | 'form'): void;
}

export function GroupCard({ group, onOpen }: GroupCardProps) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const config = useQuery(clockConfigQuery(group.id)).data;
  const toggle = useAction(
    async (isOn: boolean) => {
      const enabledMark = Number(isOn);
      await attendanceApi.updateAdminGroup(group.id, { ...(await refreshed(group)), enabledMark });
      await reloadGroups();
    },
    { failure: '更新状态失败', hasNotice: true },
  );
  const removal = useAction(() => attendanceApi.deleteAdminGroup(group.id).then(reloadGroups), {
    failure: '删除考勤组失败',
    hasNotice: true,
  });
  const askToDelete = async () => {
    const question = `确定删除“${group.name}”吗？历史打卡记录将保留。`;
    if (await confirm('删除考勤组', question, { confirmText: '删除', danger: true })) {
      await removal.run();
    }
  };

  const action = { type: 'ghost', size: 'small', containerStyle: styles.action } as const;
  return (
    <SettingsSection role="group" aria-label={group.name}>
      <View style={styles.head}>
        <AppText variant="headline" numberOfLines={2} style={styles.name}>
          {group.name}
        </AppText>
        {/* Not a whole row: a tap on the name must not stop everybody's clocking. */}
        <Toggle label={group.name} value={group.enabledMark === 1} onValueChange={toggle.run} />
      </View>
      <View style={styles.texts}>
        <AppText variant="subhead" tone="secondary">
          {describeGroup(group)}
        </AppText>
        {group.description !== '' && (
          <AppText variant="subhead" tone="tertiary">
            {group.description}
          </AppText>
        )}
      </View>
      {config && lacksPlace(config) && (
        <ListRow
          title="未设置打卡地点"
          subtitle="成员还不能打卡，点击设置"
          leading={<Icon name="alert-outline" color={colors.status.warning} />}
          onPress={() => onOpen('clockMethods')}
        />
      )}
      <Divider />
      <View style={styles.actions}>
        <Button {...action} title="规则设置" onPress={() => onOpen('rules')} />
        <Button {...action} title="成员管理" onPress={() => onOpen('members')} />
        <Button {...action} title="编辑" onPress={() => onOpen('form')} />
        <Button {...action} title="删除" textStyle={styles.danger} onPress={askToDelete} />
      </View>
    </SettingsSection>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    head: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      paddingHorizontal: spacing.space4,
      paddingTop: spacing.space4,
      paddingBottom: spacing.space2,
    },
    name: { flex: 1 },
    texts: {
      gap: spacing.space1,
      paddingHorizontal: spacing.space4,
      paddingBottom: spacing.space3,
    },
    actions: { flexDirection: 'row' },
    action: { flex: 1, minHeight: 48, paddingHorizontal: 0, borderRadius: 0 },
    danger: { color: colors.text.danger },
  });
