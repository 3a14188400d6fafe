/** The company that an empty service begins with. */

import type { AccountsSide } from './accounts';
import type { Context } from './context';
import type { Feature } from './feature';
import { seedConversations } from './im/seed/seed';
import { seedPicture } from './seedPictures/seedPicture';

export type SeedExtent = 'people' | 'people and conversations';

export const PASSWORD = 'demo1234';

/** These can sign in, are friends of each other and have long been writing. */
export const SIGN_IN_PEOPLE = [
  {
    phone: '13800000001',
    name: '张伟',
    portrait: 'zhang-wei',
    account: 'zhangwei',
    city: '上海',
    signature: '今日事，今日毕',
  },
  {
    phone: '13800000002',
    name: '李娜',
    portrait: 'li-na',
    account: 'lina_test',
    city: '杭州',
    signature: '先复现，再修复',
  },
  {
    phone: '13800000003',
    name: '王芳',
    portrait: 'wang-fang',
    account: 'wangfang',
    city: '上海',
    signature: '好设计不需要说明书',
  },
  {
    phone: '13800000004',
    name: '刘洋',
    portrait: 'liu-yang',
    city: '成都',
    signature: '代码写给人看',
  },
];

const COLLEAGUES = [
  { phone: '13800000005', name: '陈静', portrait: 'chen-jing', city: '北京' },
  { phone: '13800000006', name: '杨帆', portrait: 'yang-fan', city: '深圳' },
  { phone: '13800000007', name: '赵磊', portrait: 'zhao-lei', city: '南京' },
  { phone: '13800000008', name: '周敏', portrait: 'zhou-min', city: '上海' },
  { phone: '13800000009', name: '吴昊', portrait: 'wu-hao', city: '武汉' },
];

/** The first of all owns the company. */
const ADMINS = ['李娜', '陈静'];

export async function seed(
  context: Context,
  { store, companies }: AccountsSide,
  features: readonly Feature[],
  extent: SeedExtent,
): Promise<void> {
  if (companies.exist()) return;
  // All or nothing. Nobody is connected yet, so the transaction may wait for the passwords.
  context.database.exec('BEGIN');
  const hasHistory = extent === 'people and conversations';
  const people = [...SIGN_IN_PEOPLE, ...COLLEAGUES].map(({ portrait, ...person }) => {
    const avatar = hasHistory ? seedPicture(context, portrait) : '';
    return store.create({ ...person, nickname: person.name, avatar });
  });
  const [owner, ...staff] = people;
  if (!owner) throw new Error('nobody to found the company');
  const company = companies.create('澄语科技', owner);
  for (const person of staff) {
    companies.join(company.tenantId, person, ADMINS.includes(person.name) ? 'admin' : 'member');
  }
  const canSignIn = people.slice(0, SIGN_IN_PEOPLE.length);
  await Promise.all(canSignIn.map(({ id }) => store.setPassword(id, PASSWORD)));
  if (hasHistory) seedConversations(context, canSignIn);
  for (const feature of features) await feature.seed?.({ company, people, hasHistory });
  context.database.exec('COMMIT');
}
