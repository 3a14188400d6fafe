/** When a group works, how it clocks, and the days on which it does otherwise. */
import { useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { explain } from '../../../core/errors';
import { monthOf, toDateKeyFromDate } from '../../../core/time/calendar';
import { BottomSheet, PageSpinner, SegmentedControl } from '../../../ui';
import { spacing } from '../../../ui/theme/theme';
import { ruleSettingsQuery } from '../queries';
import {
  type AttendanceGroup,
  type AttendanceRule,
  type ClockConfig,
  DEFAULT_ATTENDANCE_RULE,
  DEFAULT_CLOCK_CONFIG,
} from '../records';
import { tell } from '../tell';
import { ClockMethodsTab } from './ClockMethodsTab';
import { RuleTab } from './RuleTab';
import type { Changes } from './rules';
import { SpecialDatesTab } from './SpecialDatesTab';

const TABS = [
  { value: 'rule', label: '考勤规则' },
  { value: 'clock', label: '打卡方式' },
  { value: 'special', label: '特殊日期' },
];

interface RuleSheetProps {
  group: AttendanceGroup;
  firstTab?: 'rule' | 'clock';
  onClose(): void;
}

export function RuleSheet({ group, firstTab = 'rule', onClose }: RuleSheetProps) {
  const [openedIn] = useState(() => toDateKeyFromDate(Date.now()).slice(0, 7));
  const stored = useQuery(ruleSettingsQuery(group.id, monthOf(openedIn)));
  useEffect(() => {
    if (stored.error) tell(explain(stored.error, '获取考勤规则失败'));
  }, [stored.error]);
  // Here, so that they survive a look at another tab.
  const [tab, setTab] = useState<string>(firstTab);
  const [ruleChanges, setRuleChanges] = useState<Changes<AttendanceRule>>({});
  const [configChanges, setConfigChanges] = useState<Changes<ClockConfig>>({});
  const [savedConfig, setSavedConfig] = useState<ClockConfig>();
  const [month, setMonth] = useState(openedIn);
  // The defaults that show after a failure must never be saved over what is stored.
  const form = { group, disabled: !stored.data, onClose };
  const shown = stored.isPending && tab !== 'special' ? 'loading' : tab;

  return (
    <BottomSheet visible isTall subject={group.name} title="规则设置" onClose={onClose}>
      <View style={styles.tabs}>
        <SegmentedControl value={tab} options={TABS} onChange={setTab} />
      </View>
      {shown === 'loading' && <PageSpinner />}
      {shown === 'rule' && (
        <RuleTab
          {...form}
          stored={stored.data?.rule ?? DEFAULT_ATTENDANCE_RULE}
          changes={ruleChanges}
          onChange={more => setRuleChanges(were => ({ ...were, ...more }))}
        />
      )}
      {shown === 'clock' && (
        <ClockMethodsTab
          {...form}
          stored={savedConfig ?? stored.data?.config ?? DEFAULT_CLOCK_CONFIG}
          changes={configChanges}
          onSaved={saved => {
            setSavedConfig(saved);
            // The next save must not undo what a colleague makes of them until then.
            setConfigChanges(now => (now === configChanges ? {} : now));
          }}
          onChange={more => setConfigChanges(were => ({ ...were, ...more }))}
        />
      )}
      {shown === 'special' && (
        <SpecialDatesTab groupId={group.id} month={month} onMonth={setMonth} onClose={onClose} />
      )}
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  tabs: { paddingHorizontal: spacing.space4, paddingBottom: spacing.space2 },
});
