import { companiesOf } from '../accounts/companies';
import type { Api, Context } from '../context';
import { pageOf } from '../records/paging';
import { bodyOf, success } from '../replies';
import { notFound, rightsOf } from './rights';
import { type Caller, readName, type Space, showNode, treeOf } from './tree';

export function addSpaceRoutes(api: Api, context: Context): void {
  const tree = treeOf(context);
  const { callerOf, levelIn, place } = rightsOf(context);
  const spacesOf = (caller: Caller) =>
    tree.spaces.find(space => !!levelIn(caller, space), caller.tenantId);
  const showSpace = (space: Space) => ({
    id: BigInt(space.id),
    tenantId: BigInt(space.tenantId),
    name: tree.titleOf(space),
    spaceType: space.spaceType,
  });

  api.get('/cloud-doc/context', request => {
    const tenants = companiesOf(context)
      .of(request.var.account.id)
      .map(({ tenantId, name }) => ({ organizationId: tenantId, organizationName: name }));
    return success({ defaultTenantId: tenants[0]?.organizationId ?? null, tenants });
  });

  api.get('/cloud-doc/spaces', request => success(spacesOf(callerOf(request)).map(showSpace)));

  api.post('/cloud-doc/spaces/personal', request =>
    success(showSpace(tree.personalSpace(callerOf(request)))),
  );

  api.post('/cloud-doc/spaces/team', async request => {
    const name = readName((await bodyOf(request)).name);
    return success(showSpace(tree.createSpace(callerOf(request), { name, spaceType: 'TEAM' })));
  });

  api.get('/knowledge-bases', request =>
    success(spacesOf(callerOf(request)).flatMap(space => showKnowledgeBase(space) ?? [])),
  );

  api.get('/knowledge-bases/:id/nodes', request => {
    const id = request.req.param('id');
    const [space] = tree.spaces.find(one => one.knowledgeBaseId === id, id);
    if (!space) throw notFound();
    const { parentId, ...page } = request.req.query();
    const folder = place(callerOf(request), { spaceId: space.id, parentId }, 'READ');
    return success(pageOf(tree.childrenOf(folder).map(showNode), page));
  });

  api.post('/knowledge-bases', async request => {
    const name = readName((await bodyOf(request)).name);
    const base = { name, spaceType: 'TEAM', knowledgeBaseId: context.nextId() } as const;
    return success(showKnowledgeBase(tree.createSpace(callerOf(request), base)));
  });
}

const showKnowledgeBase = ({ id, tenantId, name, ownerId, knowledgeBaseId }: Space) =>
  knowledgeBaseId === undefined
    ? undefined
    : {
        id: BigInt(knowledgeBaseId),
        tenantId: BigInt(tenantId),
        spaceId: BigInt(id),
        ownerId: BigInt(ownerId),
        name,
      };
