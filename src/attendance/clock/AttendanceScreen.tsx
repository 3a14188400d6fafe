import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import {
  AppText,
  type AppTheme,
  BackButton,
  GroupedScreen,
  IconButton,
  ScreenHeader,
  SettingsSection,
  useAppTheme,
  useThemedStyles,
} from '../../ui';
import { Icon, type IconName } from '../../ui/icons/Icon';
import { ClockButton } from './ClockButton';
import { checkIn, checkOut, rememberMember } from './clocking';
import { describeSimulation, getDeviceClockInfo } from './deviceClockInfo';
import { LiveClock } from './LiveClock';
import { TodayRecords } from './TodayRecords';
import { useAttendance } from './useAttendance';

const CLOCKS = { checkIn, checkOut };

export function AttendanceScreen() {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const navigation = useNavigation();
  const day = useAttendance();
  const [running, setRunning] = useState<keyof typeof CLOCKS>();
  const simulation = describeSimulation();
  const goToRecords = () => navigation.navigate('AttendanceRecords');
  const goToSettings = () => navigation.navigate('AttendanceSettings');

  const buttonFor = (kind: keyof typeof CLOCKS) => ({
    isBusy: running === kind,
    disabled: day.loading || running !== undefined,
    async onPress() {
      setRunning(kind);
      const isSameMember = rememberMember();
      const info = await getDeviceClockInfo();
      if (isSameMember()) await CLOCKS[kind](info);
      setRunning(undefined);
    },
  });

  return (
    <GroupedScreen safeArea={false}>
      <ScreenHeader
        title="打卡"
        left={<BackButton />}
        right={<IconButton icon="cog-outline" accessibilityLabel="设置" onPress={goToSettings} />}
      />
      <ScrollView contentContainerStyle={styles.content}>
        <SettingsSection>
          <LiveClock zone={day.overview?.timezone} />
        </SettingsSection>
        <SettingsSection>
          <View style={styles.buttons}>
            <ClockButton
              label="上班打卡"
              color={colors.action.accent}
              record={day.checkInRecord}
              isClosed={day.hasCheckedIn}
              {...buttonFor('checkIn')}
            />
            <View style={styles.line} />
            <ClockButton
              label="下班打卡"
              color={colors.status.warning}
              record={day.checkOutRecord}
              {...buttonFor('checkOut')}
            />
          </View>
          {simulation && (
            <AppText variant="caption" tone="tertiary" style={styles.simulation}>
              {simulation}
            </AppText>
          )}
        </SettingsSection>
        <View style={styles.quickClock}>
          {day.settings && <QuickClockState isOn={day.settings.quickClockEnabled === 1} />}
        </View>
        <TodayRecords
          records={day.todayRecords}
          zone={day.overview?.timezone}
          isLoading={day.loading}
          hasFailed={day.hasTodayFailed}
          onRetry={day.fetchTodayStatus}
          onOpen={goToRecords}
        />
        <View style={styles.tiles}>
          <Tile icon="calendar-month-outline" label="打卡日历" onPress={goToRecords} />
          <Tile icon="chart-bar" label="统计月报" onPress={goToRecords} />
          <Tile icon="cog-outline" label="打卡设置" onPress={goToSettings} />
        </View>
      </ScrollView>
    </GroupedScreen>
  );
}

function QuickClockState({ isOn }: { isOn: boolean }) {
  const { colors } = useAppTheme();
  const color = isOn ? colors.status.warning : colors.icon.secondary;
  return (
    <>
      <Icon name={isOn ? 'flash' : 'flash-off'} size={16} color={color} />
      <AppText variant="subhead" tone="secondary">
        快捷打卡: {isOn ? '已开启' : '已关闭'}
      </AppText>
    </>
  );
}

function Tile({ icon, label, onPress }: { icon: IconName; label: string; onPress(): void }) {
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [styles.tile, pressed && styles.pressed]}
    >
      <Icon name={icon} />
      <AppText variant="subhead">{label}</AppText>
    </Pressable>
  );
}

const createStyles = ({ colors, radii, spacing, typography }: AppTheme) =>
  StyleSheet.create({
    content: { gap: spacing.space3, padding: spacing.space4, paddingBottom: spacing.space10 },
    buttons: { flexDirection: 'row', paddingVertical: spacing.space4 },
    line: { width: StyleSheet.hairlineWidth, backgroundColor: colors.border.default },
    simulation: {
      paddingHorizontal: spacing.space4,
      paddingBottom: spacing.space3,
      textAlign: 'center',
    },
    quickClock: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.space1,
      minHeight: typography.subhead.lineHeight,
    },
    tiles: { flexDirection: 'row', gap: spacing.space3 },
    tile: {
      flex: 1,
      alignItems: 'center',
      gap: spacing.space2,
      paddingVertical: spacing.space4,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
    pressed: { backgroundColor: colors.background.selected },
  });
