import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useYouthModeRestriction } from '../../core/device/youthModeRestriction';
import { modifyGroup } from '../../im/groups/groupCommands';
import type { Group } from '../../im/groups/groupStore';
import { applicationsKey, applyPage } from '../../im/groups/joinApplications';
import { Badge, ListRow, RowSection, SettingsRow, SwitchRow } from '../../ui';
import type { MembersMode } from '../members/rules';
import { useGroupCommand } from '../useGroup';

/** What only the owner and administrators see of a group's settings. */
export function Management({ group, isOwner }: { group: Group; isOwner: boolean }) {
  const navigation = useNavigation();
  const { isFeatureAllowed } = useYouthModeRestriction();
  const groupId = group.id;
  const waiting = useWaitingCount(groupId);
  const muting = useGroupCommand(modifyGroup, '修改群信息失败');
  /** Shown while the server is being asked. */
  const [wanted, setWanted] = useState(false);
  const openMembers = (mode: MembersMode) => () =>
    navigation.navigate('GroupMembers', { groupId, mode });

  const onToggleForbidden = (isOn: boolean) => {
    if (muting.isBusy) return;
    setWanted(isOn);
    void muting.run({ id: groupId, forbidden: isOn ? 1 : 0 });
  };

  return (
    <>
      {isOwner && (
        <RowSection>
          <SettingsRow
            label="应用机器人"
            onPress={() => navigation.navigate('AppBotDirectory', { groupId })}
          />
          <SettingsRow
            label="群消息推送机器人"
            onPress={() => navigation.navigate('WebhookList', { groupId })}
          />
        </RowSection>
      )}
      <RowSection>
        <SettingsRow label="群管理" onPress={openMembers('setAdmin')} />
        <SwitchRow
          label="全员禁言"
          value={muting.isBusy ? wanted : group.forbidden === 1}
          onValueChange={onToggleForbidden}
        />
        {isOwner && <SettingsRow label="取消管理员" onPress={openMembers('unsetAdmin')} />}
        {isOwner && <SettingsRow label="移除成员" onPress={openMembers('remove')} />}
      </RowSection>
      <RowSection>
        {isOwner && isFeatureAllowed('GROUP_SQUARE') && (
          <SettingsRow
            label="群组广场"
            onPress={() => navigation.navigate('GroupSquareSettings', { groupId })}
          />
        )}
        <ListRow
          title="入群申请"
          accessibilityLabel={waiting > 0 ? `入群申请待审核 ${waiting} 条` : undefined}
          trailing={waiting > 0 && <Badge value={waiting} />}
          onPress={() => navigation.navigate('GroupJoinApply', { groupId })}
        />
      </RowSection>
    </>
  );
}

/** Asked again whenever the screen comes to the front. */
function useWaitingCount(groupId: string): number {
  const { data } = useQuery({
    queryKey: [...applicationsKey(groupId), 'count'],
    queryFn: () => applyPage({ groupId, pageSize: 1 }),
    enabled: useIsFocused(),
    staleTime: 0,
  });
  return data?.total ?? 0;
}
