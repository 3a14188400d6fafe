import { useInfiniteQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import {
  AppText,
  BackButton,
  Empty,
  GroupedScreen,
  QueryList,
  ScreenHeader,
  TextButton,
} from '../../ui';
import { spacing } from '../../ui/theme/theme';
import { GroupCard } from './groups/GroupCard';
import { GroupSheet } from './groups/GroupSheet';
import { MembersSheet } from './members/MembersSheet';
import { groupsQuery } from './queries';
import type { AttendanceGroup } from './records';
import { RuleSheet } from './rules/RuleSheet';

/** A sheet exists only while it is open, so nothing of one group is left for the next. */
type Sheet =
  | { kind: 'form'; group?: AttendanceGroup }
  | { kind: 'rules' | 'clockMethods' | 'members'; group: AttendanceGroup };

export function AttendanceManagementScreen() {
  const groups = useInfiniteQuery(groupsQuery);
  const [sheet, setSheet] = useState<Sheet>();
  const close = () => setSheet(undefined);
  return (
    <GroupedScreen safeArea={false}>
      <ScreenHeader
        title="考勤管理"
        left={<BackButton />}
        right={
          // Whoever may not see the groups can't make one either.
          groups.data && (
            <TextButton title="新建考勤组" onPress={() => setSheet({ kind: 'form' })} />
          )
        }
      />
      <QueryList
        query={groups}
        failure={{ otherwise: '获取考勤组失败' }}
        keyOf={group => group.id}
        renderItem={group => <GroupCard group={group} onOpen={kind => setSheet({ kind, group })} />}
        header={
          <AppText variant="subhead" tone="tertiary">
            配置考勤组、考勤规则和适用成员
          </AppText>
        }
        empty={<Empty description="暂无考勤组，创建后可设置打卡规则和成员。" />}
        contentStyle={styles.list}
      />
      {sheet?.kind === 'form' && <GroupSheet group={sheet.group} onClose={close} />}
      {sheet?.kind === 'rules' && <RuleSheet group={sheet.group} onClose={close} />}
      {sheet?.kind === 'clockMethods' && (
        <RuleSheet firstTab="clock" group={sheet.group} onClose={close} />
      )}
      {sheet?.kind === 'members' && <MembersSheet group={sheet.group} onClose={close} />}
    </GroupedScreen>
  );
}

const styles = StyleSheet.create({
  list: { gap: spacing.space4, padding: spacing.space4, paddingBottom: spacing.space10 },
});
