/** Departments three deep, more customers than fit on a page, and somebody who has left. */
import { DAY, MINUTE } from '../../src/core/time/durations';
import { companiesOf } from '../accounts/companies';
import type { Context } from '../context';
import type { Seed } from '../feature';
import { CustomerStatus, friendshipsOf } from '../friends/friendships';
import { morningAgo } from '../im/seed/seed';
import { departmentsOf } from './departments';
import { sensitiveWordsOf } from './sensitiveWords';

/** The first of each heads it. */
const DEPARTMENTS = [
  { name: '研发中心', staff: ['张伟'] },
  { name: '客户端部', parent: '研发中心', staff: ['刘洋', '吴昊'] },
  { name: '测试组', parent: '客户端部', staff: ['李娜'] },
  { name: '设计部', parent: '研发中心', staff: ['王芳'] },
  { name: '销售部', staff: ['杨帆', '赵磊', '韩冰'] },
  { name: '人事行政部', staff: ['陈静', '周敏'] },
];

const CUSTOMERS: Record<string, string> = {
  赵磊: '冯涛 蒋欣 沈丽 朱强 秦雪 许峰 吕萍 施文 孔亮 曹颖 严明 金鑫 魏岚 陶然 姜波 谢婷 邹凯 苏晴',
  杨帆: '潘越 范琳 彭飞',
};
const ALSO_FRIENDS = ['沈丽', '曹颖', '范琳'];
const BETWEEN_CUSTOMERS = 3 * DAY + 13 * MINUTE;

const SENSITIVE_WORDS = [
  { word: '内部报价', action: 'LOG' },
  { word: '回扣', action: 'WARN' },
  { word: '私人账户', action: 'WARN' },
  { word: '代开发票', action: 'BLOCK' },
] as const;

export function seed(context: Context, { company: { tenantId }, hasHistory }: Seed): void {
  if (!hasHistory) return;
  const companies = companiesOf(context);
  let lastPhone = 13917000000;
  const newcomer = (nickname: string) =>
    context.accounts.create({ phone: String(++lastPhone), nickname });

  companies.save({ ...companies.join(tenantId, newcomer('韩冰')), hasResigned: true });
  const members = companies.members(tenantId);

  const ids = new Map<string | undefined, string>();
  for (const { name, parent, staff } of DEPARTMENTS) {
    const id = context.nextId();
    const own = staff.flatMap(person => members.find(member => member.name === person) ?? []);
    const [parentId, headId] = [ids.get(parent) ?? null, own[0]?.userId ?? null];
    departmentsOf(context).put({ id, tenantId, name, parentId, headId });
    for (const member of own) companies.save({ ...member, departmentId: id });
    ids.set(name, id);
  }

  // Each comes a little later in the day than the one before, all within office hours.
  let clock = morningAgo(context, 70);
  const friendships = friendshipsOf({ ...context, now: () => clock });
  const asCustomer = { customerStatus: CustomerStatus.customerOnly, tenantId: String(tenantId) };
  for (const { userId, name } of members) {
    for (const nickname of CUSTOMERS[name]?.split(' ') ?? []) {
      const { id } = newcomer(nickname);
      clock += BETWEEN_CUSTOMERS;
      if (ALSO_FRIENDS.includes(nickname)) friendships.befriend(userId, id);
      friendships.befriend(userId, id, asCustomer);
    }
  }

  for (const entry of SENSITIVE_WORDS) {
    sensitiveWordsOf(context).put({ ...entry, id: context.nextId(), tenantId });
  }
}
