import { StackActions, useNavigation } from '@react-navigation/native';
import { isRefusal } from '../core/errors';
import { Empty, PageSpinner, QueryFallback } from '../ui';
import { TRY_LATER, type useGroup } from './useGroup';

/** In place of a group that the store lacks: it is on its way, out of reach, or no more. */
export function MissingGroup({ opening }: Pick<ReturnType<typeof useGroup>, 'opening'>) {
  const navigation = useNavigation();
  const isGone = !opening.isFetching && (opening.isSuccess || isRefusal(opening.error));
  if (!isGone)
    return (
      <QueryFallback
        query={opening}
        loading={<PageSpinner text="加载中…" />}
        failure={{ title: '加载群列表失败', otherwise: TRY_LATER }}
      />
    );
  return (
    <Empty
      title="群聊不存在"
      description="该群聊已解散，或你已不在群聊中"
      buttonText="返回首页"
      onButtonPress={() => navigation.dispatch(StackActions.popToTop())}
    />
  );
}
