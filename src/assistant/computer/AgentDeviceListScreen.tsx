/** The user's computers that are online. The only one opens at once. */
import { StackActions, useNavigation } from '@react-navigation/native';
import { useMutation, useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { ScrollView, View } from 'react-native';
import { explain } from '../../core/errors';
import {
  type AgentDevice,
  agentRemoteApi,
  isAgentRemoteUnavailable,
} from '../../personas/agentRemoteApi';
import {
  AppText,
  Empty,
  ListRow,
  LoadingState,
  Screen,
  SectionHeader,
  useAppTheme,
} from '../../ui';
import { Icon } from '../../ui/icons/Icon';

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
    networkMode: 'always',
  });
  const ticket = useMutation({
    mutationFn: agentRemoteApi.requestTicket,
    gcTime: 0,
    networkMode: 'always',
  });

  const open = ({ deviceId }: AgentDevice) =>
    ticket.mutate(deviceId, {
      onSuccess: given =>
        navigation.dispatch(StackActions.replace('AgentRemote', { deviceId, ...given })),
    });
  const only =
    devices.isSuccess && !devices.isFetching && devices.data.length === 1
      ? devices.data[0]
      : undefined;
  const openOnly = useEffectEvent(open);
  useEffect(() => {
    if (only) openOnly(only);
  }, [only]);

  const reload = () => {
    ticket.reset();
    void devices.refetch();
  };

  if (ticket.isError) {
    return (
      <Empty
        title="打开失败，请重试"
        description={explain(ticket.error, '')}
        buttonText="重试"
        onButtonPress={reload}
      />
    );
  }
  if (devices.isFetching || !ticket.isIdle || only)
    return <LoadingState size="large" style={{ flex: 1 }} />;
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
          onPress={() => open(device)}
        />
      ))}
    </ScrollView>
  );
}
