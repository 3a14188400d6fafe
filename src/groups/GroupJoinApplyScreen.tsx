import { useInfiniteQuery } from '@tanstack/react-query';
import { StyleSheet, View } from 'react-native';
import type { ScreenProps } from '../core/navigation/routes';
import { dropFromPages } from '../core/query/dropFromList';
import { pagedQuery } from '../core/query/pagedQuery';
import { queryClient } from '../core/query/queryClient';
import { agreeJoin, rejectJoin } from '../im/groups/groupCommands';
import { applicationsKey, applyPage, type JoinApplication } from '../im/groups/joinApplications';
import {
  AppText,
  type AppTheme,
  Avatar,
  Button,
  Empty,
  QueryList,
  Screen,
  useThemedStyles,
} from '../ui';
import { MissingGroup } from './MissingGroup';
import { useGroup, useGroupCommand } from './useGroup';

const applicationsQuery = (groupId: string) =>
  pagedQuery([...applicationsKey(groupId), 'pages'], page => applyPage({ groupId, ...page }));

export function GroupJoinApplyScreen({ groupId }: ScreenProps<'GroupJoinApply'>) {
  const { group, opening } = useGroup(groupId);
  const applications = useInfiniteQuery({ ...applicationsQuery(groupId), staleTime: 0 });
  if (!group) return <MissingGroup opening={opening} />;
  return (
    <Screen safeArea={false}>
      <QueryList
        query={applications}
        keyOf={({ userId }) => userId}
        renderItem={application => <Application groupId={groupId} application={application} />}
        empty={<Empty title="暂无待审核申请" />}
        failure={{ otherwise: '申请列表加载失败' }}
      />
    </Screen>
  );
}

function Application({ groupId, application }: { groupId: string; application: JoinApplication }) {
  const styles = useThemedStyles(createStyles);
  const { userId, userNickname, reason } = application;
  const name = userNickname || userId;
  const settled = { onDone: () => dropApplication(groupId, userId), takesRow: true };
  const reject = useGroupCommand(rejectJoin, '拒绝入群失败', settled);
  const agree = useGroupCommand(agreeJoin, '同意入群失败', settled);

  const button = (title: string, answer: typeof agree) => (
    <Button
      title={title}
      accessibilityLabel={`${title} ${name} 的入群申请`}
      type={answer === agree ? 'primary' : 'secondary'}
      size="small"
      disabled={reject.isBusy || agree.isBusy}
      onPress={() => answer.run(groupId, userId)}
    />
  );
  return (
    <View style={styles.row}>
      <Avatar name={name} size={44} />
      <View style={styles.texts}>
        <AppText variant="bodyMedium" numberOfLines={1}>
          {name}
        </AppText>
        <AppText variant="subhead" tone="tertiary">
          {reason || '未填写申请理由'}
        </AppText>
      </View>
      {button('拒绝', reject)}
      {button('同意', agree)}
    </View>
  );
}

/** At once; the list that is asked for next closes the gap. */
function dropApplication(groupId: string, userId: string): void {
  const { queryKey } = applicationsQuery(groupId);
  dropFromPages<JoinApplication>(queryKey, application => application.userId === userId);
  void queryClient.invalidateQueries({ queryKey: applicationsKey(groupId) });
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space2,
      paddingHorizontal: spacing.space4,
      paddingVertical: spacing.space3,
    },
    texts: { flex: 1, paddingLeft: spacing.space1 },
  });
