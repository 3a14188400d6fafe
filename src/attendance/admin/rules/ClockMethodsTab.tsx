import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { queryClient } from '../../../core/query/queryClient';
import { Button, Checkbox, Input, Labelled, useAction } from '../../../ui';
import { spacing } from '../../../ui/theme/theme';
import { attendanceApi } from '../../attendanceApi';
import { ClockMethodConfig } from '../../records';
import { NumberField } from '../NumberField';
import { clockConfigQuery } from '../queries';
import { type AttendanceGroup, type ClockConfig, DEFAULT_CLOCK_CONFIG } from '../records';
import { FlagRow, SheetForm, SideBySide, Wrapping } from '../SheetForm';
import { tell } from '../tell';
import { AttendanceLocationPicker } from './AttendanceLocationPicker';
import { type Changes, CLOCK_METHODS, changedConfig } from './rules';

interface ClockMethodsTabProps {
  group: AttendanceGroup;
  stored: ClockConfig;
  changes: Changes<ClockConfig>;
  disabled: boolean;
  onChange(changes: Changes<ClockConfig>): void;
  onSaved(config: ClockConfig): void;
  onClose(): void;
}

type TextName = 'wifiSsid' | 'wifiMac' | 'locationAddress' | 'locationLat' | 'locationLng';

export function ClockMethodsTab(props: ClockMethodsTabProps) {
  const { group, stored, changes, disabled, onChange: change, onClose } = props;
  const config = changedConfig(stored, changes);
  const [isPicking, setIsPicking] = useState(false);
  const saving = useAction(
    async () => {
      // What the person left alone is sent as a colleague may have changed it meanwhile.
      const newest = await attendanceApi.getAdminClockConfig(group.id);
      const changed = changedConfig(newest, changes);
      // A network's name must fit to the letter, and keyboards leave a blank behind a word.
      const saved = { ...changed, wifiSsid: changed.wifiSsid?.trim() };
      await attendanceApi.saveAdminClockConfig({ ...saved, groupId: group.id });
      props.onSaved(saved);
      void queryClient.invalidateQueries(clockConfigQuery(group.id));
    },
    { disabled, failure: '保存打卡配置失败', onDone: () => tell('打卡配置已保存') },
  );
  const save = () => (config.clockMethod ? saving.run() : tell('请至少选择一种打卡方式'));
  const accepts = (bit: number) => (config.clockMethod & bit) !== 0;
  const text = (name: TextName) => ({
    value: config[name] ?? '',
    editable: !disabled,
    autoCapitalize: 'none' as const,
    autoCorrect: false,
    onChangeText: (value: string) => change({ [name]: value }),
    onEnter: save,
  });
  const degrees = { keyboardType: 'numbers-and-punctuation' } as const;

  return (
    <SheetForm
      cancelLabel="取消打卡方式设置"
      saveTitle="保存打卡配置"
      isSaving={saving.isBusy}
      disabled={disabled}
      onCancel={onClose}
      onSave={save}
    >
      <Labelled label="允许的打卡方式">
        <Wrapping>
          {CLOCK_METHODS.map(({ bit, label }) => (
            <Checkbox
              key={bit}
              label={label}
              checked={accepts(bit)}
              disabled={disabled}
              onChange={isOn => change({ ticks: { ...changes.ticks, [bit]: isOn } })}
            />
          ))}
        </Wrapping>
      </Labelled>
      {accepts(ClockMethodConfig.WIFI) && (
        <>
          <Input label="WiFi名称" placeholder="WiFi名称" {...text('wifiSsid')} />
          <Input label="WiFi MAC" placeholder="WiFi MAC" {...text('wifiMac')} />
        </>
      )}
      {accepts(ClockMethodConfig.GPS) && (
        <>
          <Input label="打卡地点" placeholder="打卡地点" {...text('locationAddress')} />
          <Button
            type="secondary"
            title="地图选点 / 获取经纬度"
            accessibilityLabel="地图选点"
            disabled={disabled}
            containerStyle={styles.pick}
            onPress={() => setIsPicking(true)}
          />
          <SideBySide>
            <Input label="经度" {...degrees} {...text('locationLng')} />
            <Input label="纬度" {...degrees} {...text('locationLat')} />
          </SideBySide>
          <NumberField
            label="范围（米）"
            accessibilityLabel="打卡范围"
            placeholder="范围（10-5000 米）"
            value={config.locationRange}
            fallback={DEFAULT_CLOCK_CONFIG.locationRange}
            editable={!disabled}
            onChange={locationRange => change({ locationRange })}
            onEnter={save}
          />
        </>
      )}
      <FlagRow
        label="允许外勤打卡"
        value={config.allowRemoteClock}
        disabled={disabled}
        onChange={allowRemoteClock => change({ allowRemoteClock })}
      />
      {isPicking && (
        <AttendanceLocationPicker
          latitude={config.locationLat}
          longitude={config.locationLng}
          onConfirm={(locationLat, locationLng, locationAddress) => {
            change({ locationLat, locationLng, locationAddress });
            setIsPicking(false);
          }}
          onClose={() => setIsPicking(false)}
        />
      )}
    </SheetForm>
  );
}

const styles = StyleSheet.create({ pick: { marginBottom: spacing.space4 } });
