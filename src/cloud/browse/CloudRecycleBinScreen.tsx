import { View } from 'react-native';
import { onDeviceClock } from '../../core/time/beijingTime';
import {
  AppText,
  Button,
  confirm,
  Empty,
  GroupedScreen,
  QueryList,
  showToast,
  useAction,
  useAppTheme,
  useThemedStyles,
} from '../../ui';
import { cardStyles } from '../cardStyles';
import { useCloudRecycleBin, usePermanentlyDeleteCloudNode, useRestoreCloudNode } from '../queries';
import type { CloudNode } from '../records';
import { CloudNodeIcon } from './CloudNodeIcon';
import { typeLineOf } from './CloudNodeRow';

export function CloudRecycleBinScreen() {
  const cards = useThemedStyles(cardStyles);
  const nodes = useCloudRecycleBin({ pageSize: 100 });
  return (
    <GroupedScreen safeArea={false}>
      <QueryList
        query={nodes}
        keyOf={node => node.id}
        renderItem={node => <DeletedCard node={node} />}
        empty={<Empty title="回收站为空" />}
        contentStyle={cards.column}
      />
    </GroupedScreen>
  );
}

function DeletedCard({ node }: { node: CloudNode }) {
  const { colors } = useAppTheme();
  const cards = useThemedStyles(cardStyles);
  const { id, name, nodeType, mimeType, updatedAt } = node;
  const restoration = useRestoreCloudNode();
  const restore = useAction(
    // The card has gone by the time that this is said.
    () => restoration.mutateAsync(id).then(() => showToast('已恢复')),
    { failureTitle: '恢复失败', failure: '请稍后重试', takesRow: true },
  );
  const deletion = usePermanentlyDeleteCloudNode();
  const purge = useAction(() => deletion.mutateAsync(id), {
    failureTitle: '删除失败',
    failure: '文件可能已被自动清理，请刷新后重试',
  });
  const askAndPurge = async () => {
    const question = `确定永久删除“${name}”吗？此操作不可恢复。`;
    const isSure = await confirm('永久删除', question, { confirmText: '删除', danger: true });
    if (isSure) await purge.run();
  };

  return (
    <View role="group" accessibilityLabel={name} style={cards.card}>
      <View style={cards.row}>
        <CloudNodeIcon type={nodeType} name={name} mimeType={mimeType} />
        <View style={cards.wide}>
          <AppText variant="bodyMedium" numberOfLines={1}>
            {name}
          </AppText>
          <AppText variant="footnote" tone="tertiary" numberOfLines={1}>
            {[onDeviceClock(updatedAt), typeLineOf(node)].filter(Boolean).join(' · ')}
          </AppText>
        </View>
      </View>
      <View style={cards.row}>
        <Button
          title={restore.isBusy ? '恢复中...' : '恢复'}
          type="secondary"
          loading={restore.isBusy}
          containerStyle={cards.wide}
          onPress={() => restore.run()}
        />
        <Button
          title="永久删除"
          type="secondary"
          loading={purge.isBusy}
          containerStyle={cards.wide}
          textStyle={{ color: colors.text.danger }}
          onPress={askAndPurge}
        />
      </View>
    </View>
  );
}
