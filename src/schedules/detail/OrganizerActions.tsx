import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { confirm, ListRow, SettingsSection, useAction } from '../../ui';
import { RecurringActionSheet } from '../RecurringActionSheet';
import type { RecurringScope, ScheduleEvent } from '../schedule';
import { useCancelSchedule, useDeleteInstance, useDeleteSeries } from '../scheduleQueries';

interface Props {
  event: ScheduleEvent;
  instanceDate: string | undefined;
}

export function OrganizerActions({ event: { id, version, isRecurring }, instanceDate }: Props) {
  const isWhole = isRecurring && !instanceDate;
  const navigation = useNavigation();
  const [isAskingScope, setIsAskingScope] = useState(false);
  const cancelAll = useCancelSchedule();
  const cancelOne = useDeleteInstance();
  const cancelFollowing = useDeleteSeries();
  const cancellation = useAction(
    (scope: RecurringScope) =>
      scope === 'all' || !instanceDate
        ? cancelAll.mutateAsync({ id, version })
        : (scope === 'thisOnly' ? cancelOne : cancelFollowing).mutateAsync({ id, instanceDate }),
    { failure: '取消失败，请重试', onDone: () => navigation.goBack() },
  );

  async function askToCancel() {
    const answers = { confirmText: '取消日程', cancelText: '再想想', danger: true };
    const scope = isWhole ? '整个重复系列都会取消。只取消一次，请从日程中打开那一天\n' : '';
    if (!(await confirm('取消日程', `${scope}参与人将收到取消通知`, answers))) return;
    if (isRecurring && instanceDate) setIsAskingScope(true);
    else await cancellation.run('all');
  }

  return (
    <>
      <SettingsSection>
        <ListRow
          title="编辑"
          subtitle={isWhole ? '适用于整个系列' : undefined}
          accessibilityLabel="编辑日程"
          onPress={() => navigation.navigate('ScheduleEdit', { eventId: id, instanceDate })}
        />
      </SettingsSection>
      <SettingsSection>
        <ListRow
          title="取消日程"
          danger
          showChevron={false}
          disabled={cancellation.isBusy}
          onPress={askToCancel}
        />
      </SettingsSection>
      <RecurringActionSheet
        visible={isAskingScope}
        actionType="delete"
        onConfirm={scope => {
          setIsAskingScope(false);
          void cancellation.run(scope);
        }}
        onCancel={() => setIsAskingScope(false)}
      />
    </>
  );
}
