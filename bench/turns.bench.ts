/** How long somebody waits for a small answer while another person wants a large document many times at once. */
import { documentsOf } from '../server/cloud/documents';
import { treeOf } from '../server/cloud/tree';
import { openOffice, type TestOffice } from '../server/testing/office';
import { inTurn, type Measure, timeOf } from './measure';

const PARAGRAPHS = 30_000;
const OPENINGS = 20;

export async function run(): Promise<Measure[]> {
  const office = await openOffice();
  const [eager, modest] = office.ids;
  const [document, small] = [writeDocument(office, eager), '/friend/getFriendApplyCount'];
  const tokens = { [eager]: await office.token(eager), [modest]: await office.token(modest) };
  const ask = async (userId: string, path: string) => {
    const headers = { Authorization: `Bearer ${tokens[userId]}` };
    await (await fetch(`${office.service.httpUrl}/api${path}`, { headers })).arrayBuffer();
  };
  const openMany = () => Promise.all(Array.from({ length: OPENINGS }, () => ask(eager, document)));
  // They keep their connections, and come all at once from then on.
  await Promise.all([openMany(), ask(modest, small)]);

  const measured = await inTurn(3, {
    async value() {
      const openings = openMany();
      const time = await timeOf(() => ask(modest, small));
      await openings;
      return time;
    },
    limit: () => timeOf(() => ask(eager, document)),
  });
  await office.service.stop();
  const what =
    'a small answer while another person opens a large document 20 times, against one opening';
  return [{ what, ...measured, unit: 'ms', atMost: 2 }];
}

function writeDocument({ service: { context } }: TestOffice, userId: string): string {
  const tree = treeOf(context);
  const caller = { userId, tenantId: `-${userId}` };
  const place = { spaceId: tree.personalSpace(caller).id, parentId: null };
  const node = tree.createNode(caller, { ...place, nodeType: 'DOCUMENT', name: '长文' });
  const content = [{ type: 'text', text: '明天上午十点开会，请带上报告和样品。' }];
  const contentJson = JSON.stringify({
    type: 'doc',
    content: Array(PARAGRAPHS).fill({ type: 'paragraph', content }),
  });
  documentsOf(context).write(node, userId, { title: '长文', contentJson });
  return `/cloud-doc/nodes/${node.id}/content`;
}
