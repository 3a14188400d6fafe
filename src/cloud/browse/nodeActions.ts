/** What can be done with a node, by the list in which it stands. */
import type { Choice } from '../../ui';
import type { CloudListMode } from '../kinds';
import type { CloudNodeType } from '../records';

const CLOUD_NODE_ACTIONS = [
  { value: 'favorite', label: '收藏', icon: 'star-outline' },
  { value: 'unfavorite', label: '取消收藏', icon: 'star-off-outline' },
  { value: 'forward', label: '转发给好友', icon: 'export' },
  { value: 'share', label: '分享', icon: 'share-variant-outline' },
  { value: 'permission', label: '权限', icon: 'lock-outline' },
  { value: 'move', label: '移动', icon: 'swap-horizontal' },
  { value: 'version', label: '版本', icon: 'clock-outline' },
  { value: 'delete', label: '删除', icon: 'trash-can-outline', danger: true },
  { value: 'restore', label: '恢复', icon: 'restore' },
] as const satisfies Choice<string>[];

export type NodeAction = (typeof CLOUD_NODE_ACTIONS)[number]['value'];

export function actionsFor(mode: CloudListMode, type: CloudNodeType): Choice<NodeAction>[] {
  const isOffered: Partial<Record<NodeAction, boolean>> = {
    favorite: mode !== 'favorites',
    unfavorite: mode === 'favorites',
    forward: type !== 'FOLDER',
    version: type === 'DOCUMENT',
    restore: false,
  };
  return CLOUD_NODE_ACTIONS.filter(({ value }) =>
    mode === 'recycle' ? value === 'restore' : (isOffered[value] ?? true),
  );
}
