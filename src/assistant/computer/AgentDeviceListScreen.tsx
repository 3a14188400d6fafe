/** The user's computers that are online. The only one opens at once. */
import { StackActions, useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { explain } from '../../core/errors';
import { agentRemoteApi, isAgentRemoteUnavailable } from '../../personas/agentRemoteApi';
import {
  AppText,
  Empty,
  ListRow,
  PageSpinner,
  Screen,
  SectionHeader,
  useAction,
  useAppTheme,
} from '../../ui';
import { Icon } from '../../ui/icons/Icon';

const OPENING_FAILED = '打开失败，请重试';

export const AgentDeviceListScreen = () => (
  <Screen safeArea={false}>
    <Devices />
  </Screen>
);

function Devices() {
  const navigation = useNavigation();
  const { colors, spacing } = useAppTheme();
  // Who is online now: an earlier list must not open a computer.
  const devices = useQuery({
    queryKey: ['agentDevices'],
    queryFn: agentRemoteApi.listDevices,
    gcTime: 0,
    retry: false,
    refetchOnReconnect: false,
  });
  const [failure, setFailure] = useState<{ reason: string }>();
  const opening = useAction(agentRemoteApi.requestTicket, {
    failure: OPENING_FAILED,
    onFailure: (_, error) => setFailure({ reason: explain(error, '') }),
    onDone: (ticket, deviceId) =>
      navigation.dispatch(StackActions.replace('AgentRemote', { deviceId, ...ticket })),
  });

  const isFresh = devices.isSuccess && !devices.isFetching;
  const onlyId = isFresh && devices.data.length === 1 ? devices.data[0]?.deviceId : undefined;
  // Each list that arrives tries it again, also one that is the same as the last.
  const { dataUpdatedAt: listedAt } = devices;
  const openOnly = useEffectEvent(opening.run);
  useEffect(() => {
    if (onlyId && listedAt) void openOnly(onlyId);
  }, [onlyId, listedAt]);

  const reload = () => {
    setFailure(undefined);
    void devices.refetch();
  };

  if (failure) {
    return (
      <Empty
        title={OPENING_FAILED}
        description={failure.reason}
        buttonText="重试"
        onButtonPress={reload}
      />
    );
  }
  if (devices.isFetching || opening.isBusy || onlyId) return <PageSpinner size="large" />;
  if (isAgentRemoteUnavailable(devices.error)) {
    return (
      <Empty
        title="当前服务尚未开通"
        description="请升级到支持远程智能体的版本"
        buttonText="返回"
        onButtonPress={() => navigation.goBack()}
      />
    );
  }
  if (!devices.isSuccess)
    return <Empty title="加载失败，请检查网络" buttonText="重试" onButtonPress={reload} />;
  if (devices.data.length === 0) {
    return (
      <Empty
        title="电脑上的澄语未在线"
        description="请确认电脑端已登录并保持运行"
        buttonText="刷新"
        onButtonPress={reload}
      />
    );
  }
  return (
    <ScrollView>
      <View style={{ paddingHorizontal: spacing.space4 }}>
        <SectionHeader title="选择要连接的电脑" />
      </View>
      {devices.data.map(device => (
        <ListRow
          key={device.deviceId}
          title={device.name}
          subtitle={device.platform + (device.kestoReady ? ' · 智能体已就绪' : ' · 智能体未启动')}
          leading={<Icon name="monitor" color={colors.icon.secondary} />}
          trailing={
            <AppText variant="subhead" style={{ color: colors.action.accent }}>
              连接
            </AppText>
          }
          showChevron={false}
          onPress={() => opening.run(device.deviceId)}
        />
      ))}
    </ScrollView>
  );
}
