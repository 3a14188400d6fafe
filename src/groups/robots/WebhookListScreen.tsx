import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import type { ScreenProps } from '../../core/navigation/routes';
import {
  Avatar,
  BackButton,
  Empty,
  IconButton,
  ListRow,
  QueryList,
  Screen,
  ScreenHeader,
  Tag,
} from '../../ui';
import { webhooksQuery } from './webhookApi';

export function WebhookListScreen({ groupId }: ScreenProps<'WebhookList'>) {
  const navigation = useNavigation();
  const robots = useQuery(webhooksQuery(groupId));
  return (
    <Screen safeArea={false}>
      <ScreenHeader
        title="群机器人"
        left={<BackButton />}
        right={
          <IconButton
            icon="plus"
            accessibilityLabel="添加机器人"
            onPress={() => navigation.navigate('WebhookDetail', { groupId, mode: 'create' })}
          />
        }
      />
      <QueryList
        query={robots}
        keyOf={({ id }) => id}
        renderItem={({ id, name, avatar, token, isEnabled }) => (
          <ListRow
            title={name}
            subtitle={`…/${token.slice(0, 8)}`}
            leading={<Avatar source={{ uri: avatar }} name={name} size={44} />}
            trailing={
              isEnabled ? <Tag text="启用" tone="success" /> : <Tag text="禁用" tone="quiet" />
            }
            onPress={() =>
              navigation.navigate('WebhookDetail', { groupId, mode: 'manage', webhookId: id })
            }
          />
        )}
        empty={<Empty title="暂无机器人，点击右上角添加" />}
      />
    </Screen>
  );
}
