import { useNavigation } from '@react-navigation/native';
import { CloudApiError } from '../../auth/http/http';
import { explain } from '../../core/errors';
import { choose, confirm, showToast, useAction, withNotice } from '../../ui';
import { prepareForward } from '../files/forwardNode';
import type { CloudListMode } from '../kinds';
import {
  changeCloud,
  useDeleteCloudNode,
  useRestoreCloudNode,
  useToggleCloudFavorite,
} from '../queries';
import { type CloudNode, FORBIDDEN, GONE } from '../records';
import { actionsFor, type NodeAction } from './nodeActions';

/** Offers a node's actions and carries out the chosen one. */
export function useNodeMenu(mode: CloudListMode) {
  const navigation = useNavigation();
  const forward = useAction(prepareForward, {
    failureTitle: '错误',
    failure: '转发失败，请稍后重试',
    onDone: params => navigation.navigate('ForwardMulti', params),
  });

  const favorite = useToggleCloudFavorite();
  const deletion = useDeleteCloudNode();
  const restoration = useRestoreCloudNode();

  async function openMenu(node: CloudNode): Promise<void> {
    const { id: nodeId, spaceId, name, nodeType } = node;
    const actions: Record<NodeAction, () => unknown> = {
      favorite: () => tell(favorite.mutateAsync({ nodeId, remove: false }), '已收藏', '收藏失败'),
      unfavorite: () =>
        tell(favorite.mutateAsync({ nodeId, remove: true }), '已取消收藏', '取消收藏失败'),
      forward: () => forward.run(node),
      share: () =>
        navigation.navigate('CloudShare', {
          nodeId,
          resourceId: nodeId,
          resourceType: nodeType,
          resourceName: name,
        }),
      permission: () => navigation.navigate('CloudPermission', { nodeId }),
      move: () => navigation.navigate('CloudMove', { nodeId, spaceId }),
      version: () => navigation.navigate('CloudVersion', { nodeId }),
      delete: () => askAndDelete(node, deletion.mutateAsync),
      restore: () => tell(restoration.mutateAsync(nodeId), '已恢复', '恢复失败'),
    };
    const action = await choose(name, actionsFor(mode, nodeType));
    if (action) actions[action]();
  }
  return { openMenu, isForwarding: forward.isBusy };
}

const tell = (change: Promise<unknown>, done: string, failure: string) =>
  withNotice(change).then(
    () => showToast(done),
    error => showToast(explain(error, failure)),
  );

async function askAndDelete(
  { id, name, nodeType }: CloudNode,
  remove: (nodeId: string) => Promise<unknown>,
): Promise<void> {
  const isSure = (question: string, confirmText: string) =>
    confirm('确认删除', question, { confirmText, danger: true });
  if (!(await isSure(`确定要删除 "${name}" 吗？`, '删除'))) return;

  const removal = withNotice(remove(id)).catch(async error => {
    // A folder with something in it is refused at first, in the server's words.
    const isFinal = !(error instanceof CloudApiError) || [FORBIDDEN, GONE].includes(error.code);
    if (nodeType !== 'FOLDER' || isFinal) throw error;
    if (!(await isSure(error.message, '仍要删除'))) return KEPT;
    return withNotice(changeCloud(api => api.deleteNode(id, true)));
  });
  try {
    if ((await removal) !== KEPT) showToast('已移入回收站');
  } catch (error) {
    showToast(explain(error, '删除失败'));
  }
}

const KEPT = Symbol('kept');
