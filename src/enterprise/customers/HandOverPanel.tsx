import { useNavigation } from '@react-navigation/native';
import type { UseQueryResult } from '@tanstack/react-query';
import { useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { customerApi, type ResignCustomer } from '../../im/organizations/customerApi';
import type { EnterpriseMember } from '../../im/organizations/records';
import { showAlert } from '../../platform/dialogs/alert';
import {
  ActionBar,
  AppText,
  type AppTheme,
  Avatar,
  Button,
  FilterChip,
  LoadingSpinner,
  sidewaysStrip,
  TextButton,
  useAction,
  useThemedStyles,
} from '../../ui';
import { invalidate } from '../queries';
import { employeeName } from './customers';

type Preview = UseQueryResult<ResignCustomer[]>;

interface Props {
  tenantId: string;
  leaver: EnterpriseMember;
  preview: Preview;
  receivers: readonly EnterpriseMember[];
}

export function HandOverPanel({ tenantId, leaver, preview, receivers }: Props) {
  const styles = useThemedStyles(createStyles);
  const navigation = useNavigation();
  const [receiver, setReceiver] = useState<string>();
  const resign = useAction(
    async (targetUserId: string) => {
      await customerApi.resign({ orgId: tenantId, employeeId: leaver.id, targetUserId });
      void invalidate('members', 'departments', 'department');
      // Also when the panel has gone meanwhile: this can't be undone, so it must be known.
      showAlert('成功', '客户已转移，成员已标记离职', [
        { text: '确定', onPress: navigation.goBack },
      ]);
    },
    { failureTitle: '操作失败', failure: '请重试' },
  );

  return (
    <ActionBar>
      <View style={styles.panel}>
        <AppText variant="headline">
          「{employeeName(leaver)}」名下客户{preview.data && ` ${preview.data.length} 人`}
        </AppText>
        <FlatList
          data={preview.data}
          keyExtractor={({ friendId }) => friendId}
          renderItem={({ item: { friendId, nickname } }) => (
            <AppText variant="subhead" tone="secondary" numberOfLines={1}>
              {`· ${nickname || friendId}`}
            </AppText>
          )}
          ListEmptyComponent={<NoCustomers preview={preview} />}
          style={styles.customers}
        />
        <AppText variant="subhead" tone="tertiary">
          转移给
        </AppText>
        <FlatList
          {...sidewaysStrip}
          data={receivers}
          keyExtractor={({ id }) => id}
          contentContainerStyle={styles.receivers}
          renderItem={({ item: member }) => (
            <FilterChip
              label={employeeName(member)}
              leading={
                <Avatar
                  source={{ uri: member.userAvatar }}
                  name={employeeName(member)}
                  size={28}
                  circle
                />
              }
              accessibilityLabel={`转移给${employeeName(member)}`}
              selected={member.userId === receiver}
              onPress={() => setReceiver(member.userId)}
            />
          )}
        />
        <Button
          title="确认离职并转移客户"
          size="large"
          loading={resign.isBusy}
          onPress={() =>
            receiver ? resign.run(receiver) : showAlert('提示', '请选择转移目标员工')
          }
        />
      </View>
    </ActionBar>
  );
}

function NoCustomers({ preview: { data, isFetching, refetch } }: { preview: Preview }) {
  if (!data && isFetching) return <LoadingSpinner />;
  if (!data) return <TextButton title="加载客户列表失败，点击重试" onPress={() => refetch()} />;
  return (
    <AppText variant="subhead" tone="secondary">
      该员工名下暂无客户
    </AppText>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    panel: { gap: spacing.space2 },
    // Nothing moves when the customers come, and half a line shows where they go on.
    customers: { height: 90 },
    receivers: { gap: spacing.space2, paddingBottom: spacing.space2 },
  });
