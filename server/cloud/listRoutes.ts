import { asText, type Fields } from '../../src/core/read';
import { bySteps } from '../beside/steps';
import type { Api, Context } from '../context';
import { pageOf } from '../records/paging';
import { bodyOf, success } from '../replies';
import { documentsOf } from './documents';
import { marksOf } from './marks';
import { rightsOf } from './rights';
import { type Caller, inFolderOrder, type Node, showNode, treeOf } from './tree';

export function addListRoutes(api: Api, context: Context): void {
  const tree = treeOf(context);
  const rights = rightsOf(context);
  const { textOf } = documentsOf(context);

  /** Every list can be narrowed by a keyword, which is looked for in names and in texts. */
  function addList(name: string, nodesOf: (caller: Caller, asked: Fields) => Node[]): void {
    api.post(`/cloud-doc/${name}`, async request => {
      const asked = await bodyOf(request);
      const keyword = asText(asked.keyword)?.trim().toLowerCase();
      const holds = (text: string) => !keyword || text.toLowerCase().includes(keyword);
      const nodes = nodesOf(rights.callerOf(request), asked);
      // Whoever looks for a document knows its name; those that only mention the word come after it.
      const named = nodes.filter(({ name }) => holds(name));
      const others = nodes.filter(({ name }) => !holds(name));
      const mentioning = await bySteps(others, node => holds(textOf(node).plainText));
      const matches = [...named, ...others.filter((_, place) => mentioning[place])];
      const { data, total } = pageOf(matches, asked);
      return success({ data: data.map(showNode), total });
    });
  }

  // Without a parent, not even null, it takes every level.
  addList('search', (caller, asked) => {
    if ('parentId' in asked) return tree.childrenOf(rights.place(caller, asked, 'READ'));
    const spaceId = asText(asked.spaceId);
    const canSee = rights.canSee(caller);
    return tree.nodes
      .find(
        node => (!spaceId || node.spaceId === spaceId) && canSee(node),
        spaceId ?? caller.tenantId,
      )
      .sort(inFolderOrder);
  });

  for (const [name, marks] of Object.entries(marksOf(context))) {
    addList(name, caller =>
      marks
        .of(caller.userId)
        .flatMap(id => tree.nodes.get(id) ?? [])
        .filter(rights.canSee(caller)),
    );
  }

  addList('recycle-bin', caller =>
    tree.nodes
      .find(
        node => node.isInBin === true && rights.levelOf(caller, node) === 'OWNER',
        caller.tenantId,
      )
      .sort((one, other) => other.updatedAt - one.updatedAt),
  );
}
