/** What the seeded company has written. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { DAY, MINUTE } from '../../src/core/time/durations';
import type { Context } from '../context';
import type { Seed } from '../feature';
import { objectsOf } from '../objects/objects';
import { documentsOf } from './documents';
import { marksOf } from './marks';
import {
  FORMER_NOTES,
  HANDBOOK,
  MINUTES,
  NOTES,
  PLAN,
  PLAN_OUTLINE,
  planWith,
  RELEASE_RULES,
} from './seedTexts';
import { type Caller, type Place, type Space, treeOf } from './tree';

const BETWEEN_REVISIONS = DAY + 47 * MINUTE;

export function seedCloud(context: Context, { company, people }: Seed): void {
  const tree = treeOf(context);
  const documents = documentsOf(context);
  const { recent, favorites } = marksOf(context);
  const [zhang, li, wang] = people.map(({ id }) => ({
    userId: id,
    tenantId: `${company.tenantId}`,
  }));
  if (!zhang || !li || !wang) return;

  const rootOf = ({ id }: Space) => ({ spaceId: id, parentId: null });
  function folder(author: Caller, place: Place, name: string): Place {
    const { id, spaceId } = tree.createNode(author, { ...place, nodeType: 'FOLDER', name });
    return { spaceId, parentId: id };
  }
  function write(author: Caller, place: Place, title: string, ...revisions: object[][]) {
    const node = tree.createNode(author, { ...place, nodeType: 'DOCUMENT', name: title });
    for (const [index, content] of revisions.entries()) {
      const contentJson = JSON.stringify({ type: 'doc', content });
      const at = context.now() - (revisions.length - index) * BETWEEN_REVISIONS;
      documents.write(node, author.userId, { title, contentJson }, at);
    }
    return node;
  }
  function upload(author: Caller, place: Place, name: string, source: string, mimeType: string) {
    const bytes = readFileSync(join(__dirname, '../im/seed/attachments', source));
    const file = { url: objectsOf(context).put(bytes, source), mimeType, size: bytes.length };
    return { ...tree.createNode(author, { ...place, nodeType: 'FILE', name, file }), file };
  }

  const team = rootOf(tree.createSpace(zhang, { name: '产品研发部', spaceType: 'TEAM' }));
  const designs = folder(wang, team, '设计稿');
  const picture = upload(wang, designs, '首页改版.jpg', 'home-page.jpg', 'image/jpeg');
  const review = upload(li, team, '评审要点.txt', 'review.txt', 'text/plain');
  const minutes = write(li, folder(li, team, '会议纪要'), '产品周会纪要', MINUTES);
  const plan = write(zhang, team, PLAN, PLAN_OUTLINE, planWith(picture.file.url));

  const knowledgeBaseId = context.nextId();
  const base = rootOf(
    tree.createSpace(zhang, { name: '员工知识库', spaceType: 'TEAM', knowledgeBaseId }),
  );
  const handbook = write(zhang, base, '新人入职指南', HANDBOOK);
  write(li, base, '发布规范', RELEASE_RULES);
  const own = rootOf(tree.personalSpace(zhang));
  write(zhang, own, '本周待办', NOTES);
  const outdated = write(zhang, own, '上周待办', FORMER_NOTES);
  tree.nodes.put({ ...outdated, isInBin: true, updatedAt: context.now() - BETWEEN_REVISIONS });

  for (const { id: userId } of people) {
    for (const { id } of [review, picture, handbook, minutes, plan]) recent.add(userId, id);
    favorites.add(userId, handbook.id);
  }
  favorites.add(zhang.userId, plan.id);
}
