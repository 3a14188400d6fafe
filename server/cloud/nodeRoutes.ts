/** Making, moving, deleting, starring and granting. */
import type { CloudPermissionEntry } from '../../src/cloud/records';
import { asFields, asList, asNumber, asOneOf, asText } from '../../src/core/read';
import type { Api, Context } from '../context';
import { departmentsOf } from '../enterprise/departments';
import { dailyAllowance } from '../records/allowance';
import { bodyOf, Refusal, success } from '../replies';
import { documentsOf } from './documents';
import { marksOf } from './marks';
import { rightsOf } from './rights';
import { type Caller, type Node, readName, showNode, treeOf } from './tree';

/** Into the list of the same other, where it stands above what they have used themselves. */
const DAILY_GRANTS = 100;

export function addNodeRoutes(api: Api, context: Context): void {
  const { changes, now } = context;
  const tree = treeOf(context);
  const rights = rightsOf(context);
  const { callerOf } = rights;
  const { recent, favorites } = marksOf(context);
  const grantsTold = dailyAllowance(context, 'cloud_grants', DAILY_GRANTS);

  api.post('/cloud-doc/nodes/folder', async request => {
    const caller = callerOf(request);
    const body = await bodyOf(request);
    const name = readName(body.name);
    const spaceId = asText(body.spaceId) ?? tree.personalSpace(caller).id;
    const place = rights.place(caller, { spaceId, parentId: body.parentId }, 'EDIT');
    const nodeType = asOneOf(body.nodeType, ['DOCUMENT']) ?? 'FOLDER';
    return success(showNode(tree.createNode(caller, { ...place, nodeType, name })));
  });

  // A move changes who has rights, so it is the owner's affair.
  api.post('/cloud-doc/nodes/:id/move', async request => {
    const caller = callerOf(request);
    const { targetParentId: parentId } = await bodyOf(request);
    const node = rights.node(caller, request.req.param('id'), 'OWNER');
    const place = rights.place(caller, { spaceId: node.spaceId, parentId }, 'EDIT');
    const levels = tree.levelsWithin(node);
    const inner = levels.flat();
    if ([node, ...inner].some(({ id }) => id === place.parentId)) {
      throw new Refusal('000400', '不能移动到自身或其子文件夹');
    }
    tree.refuseTooDeep(place.parentId, levels.length);
    return changes.run(() => {
      if (place.spaceId !== node.spaceId) {
        for (const one of inner) tree.nodes.put({ ...one, spaceId: place.spaceId });
      }
      return success(showNode(tree.nodes.put({ ...node, ...place })));
    });
  });

  api.post('/cloud-doc/nodes/:id/delete', request => {
    const node = rights.node(callerOf(request), request.req.param('id'), 'OWNER');
    const { length } = tree.childrenOf({ spaceId: node.spaceId, parentId: node.id });
    if (length > 0 && request.req.query('confirmNonEmpty') !== 'true') {
      throw new Refusal('000409', `文件夹中还有 ${length} 项内容，它们将一并移入回收站。`);
    }
    tree.nodes.put({ ...node, isInBin: true, updatedAt: now() });
    return success();
  });

  function inBin(caller: Caller, id: string): Node {
    const node = tree.nodes.get(id);
    if (node?.isInBin && rights.levelOf(caller, node) === 'OWNER') return node;
    throw new Refusal('000404', '文件可能已被自动清理，请刷新后重试');
  }

  api.post('/cloud-doc/nodes/:id/restore', request => {
    const node = { ...inBin(callerOf(request), request.req.param('id')), isInBin: false };
    // Its folder may be in the bin by now.
    const parentId = tree.isDeleted(node) ? null : node.parentId;
    return success(showNode(tree.nodes.put({ ...node, parentId })));
  });

  // Stored files stay: a chat may have their address.
  api.delete('/cloud-doc/recycle-bin/:id', request => {
    const node = inBin(callerOf(request), request.req.param('id'));
    changes.run(() => {
      // What was deleted by itself keeps its own place in the bin.
      for (const one of tree.levelsWithin(node).flat()) {
        if (one.isInBin) tree.nodes.put({ ...one, parentId: null });
      }
      for (const { id } of [node, ...tree.levelsWithin(node).flat()]) {
        tree.nodes.remove(id);
        documentsOf(context).erase(id);
      }
    });
    return success();
  });

  api.post('/cloud-doc/nodes/:id/favorite', request => {
    const caller = callerOf(request);
    favorites.add(caller.userId, rights.node(caller, request.req.param('id'), 'READ').id);
    return success();
  });

  api.delete('/cloud-doc/nodes/:id/favorite', request => {
    favorites.remove(callerOf(request).userId, request.req.param('id'));
    return success();
  });

  api.post('/cloud-doc/nodes/:id/permissions', async request => {
    const caller = callerOf(request);
    const grants = asList((await bodyOf(request)).permissions).map(readGrant);
    const node = rights.node(caller, request.req.param('id'), 'OWNER');
    const membersNamedBy = rights.membersOf(caller.tenantId);
    const named = grants.flatMap(grant => {
      const members = membersNamedBy(grant);
      const department = departmentsOf(context).get(grant.subjectId);
      // A department may have nobody in it yet.
      if (members.length > 0 || String(department?.tenantId) === caller.tenantId) return members;
      const isPersonal = caller.tenantId.startsWith('-');
      const reason = isPersonal
        ? '个人空间没有其他成员，可以用分享链接给别人看'
        : `当前企业中找不到该成员或部门：${grant.subjectId}`;
      throw new Refusal('000400', reason);
    });
    changes.run(() => {
      tree.nodes.put({ ...node, grants });
      // That list is where they come across it.
      for (const userId of new Set(named.map(member => member.userId))) {
        if (grantsTold.take(`${caller.userId} ${userId}`)) recent.add(userId, node.id);
      }
    });
    return success();
  });
}

function readGrant(given: unknown): CloudPermissionEntry {
  const { subjectType, subjectId, permissionType } = asFields(given);
  return {
    subjectType: subjectType === 2 ? 'DEPARTMENT' : 'USER',
    subjectId: asText(subjectId) ?? '',
    permissionType:
      (['READ', 'EDIT', 'OWNER'] as const)[(asNumber(permissionType) ?? 1) - 1] ?? 'READ',
  };
}
