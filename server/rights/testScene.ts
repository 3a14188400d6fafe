/** One of each thing that the owner of the seeded company can have, and people who have no part in it. */
import { parseJson } from '../../src/core/json';
import { asFields, asText, asTexts } from '../../src/core/read';
import { companiesOf } from '../accounts/companies';
import { treeOf } from '../cloud/tree';
import type { Account } from '../context';
import { APPLICATION_BOTS } from '../groups/robots/catalogue';
import { personasOf } from '../personas/personas';
import { workOf } from '../personas/work';
import { collection } from '../records/collection';
import type { Service } from '../service';

export interface Caller {
  id: string;
  accessToken: string;
  saasToken: string;
  /** The company in which they say they work. */
  tenantId?: string;
}

export type Scene = Awaited<ReturnType<typeof setScene>>;

export async function setScene(service: Service) {
  const { accounts } = service.context;
  const companies = companiesOf(service.context);
  const seeded = (at: number) => accounts.byPhone(`1380000000${at}`) ?? missing(`person ${at}`);
  const newcomer = (at: number) => accounts.create({ phone: `1390000000${at}`, nickname: '新人' });
  const [stranger, rival, leaver, colleague] = [newcomer(1), newcomer(2), newcomer(3), newcomer(4)];
  const { tenantId } = companies.of(seeded(1).id)[0] ?? missing('company');
  const otherTenantId = companies.create('别的公司', rival).tenantId;
  companies.join(tenantId, colleague);
  const removed = newcomer(6);
  const leaversPlace = companies.join(tenantId, leaver, 'admin');
  const removedPlace = companies.join(tenantId, removed, 'admin');

  const callers = {
    owner: await signIn(service, seeded(1), tenantId),
    signedOut: await signIn(service, seeded(2), tenantId),
    colleague: await signIn(service, colleague, tenantId),
    stranger: await signIn(service, stranger),
    rival: await signIn(service, rival, otherTenantId),
    leaver: await signIn(service, leaver),
    removed: await signIn(service, removed),
  };
  companies.save({ ...leaversPlace, hasResigned: true });
  companies.remove(removedPlace);
  await ask(service, '/auth/logout', callers.signedOut);
  const ids = {
    org: String(tenantId),
    friend: seeded(2).id,
    seller: seeded(7).id,
    outsider: newcomer(5).id,
    membership: companies.member(tenantId, seeded(4).id)?.id ?? '',
    ...(await thingsOf(service, callers.owner, tenantId)),
  };
  // The pretender runs another company, and says that he works in this one.
  return { ...callers, pretender: { ...callers.rival, tenantId: ids.org }, ids };
}

async function signIn(service: Service, { id, phone }: Account, tenantId?: number) {
  await ask(service, '/auth/sendVerificationSmsCode', { phone });
  const reply = await ask(service, '/auth/loginBySms', { phone, code: service.lastSmsCode(phone) });
  const tokens = asTexts(reply, 'accessToken', 'saasToken', 'refreshToken');
  return { id, ...tokens, tenantId: tenantId?.toString() };
}

async function thingsOf(service: Service, owner: Caller, tenantId: number) {
  const { context } = service;
  const { database, nextId } = context;
  const make = async (path: string, body: object, field = 'id') =>
    asText((await ask(service, path, body, owner))[field]) ?? '';
  const row = (query: string, key = owner.id) =>
    String(database.prepare(`SELECT CAST(id AS TEXT) AS id FROM (${query})`).get(key)?.id ?? '');
  const record = (name: string, fits: Record<string, unknown>) =>
    collection<{ id: string }>(database, name).find(item =>
      Object.entries(fits).every(([key, value]) => asFields(item)[key] === value),
    )[0]?.id ?? '';
  /** For what no reply names, and the seed has none of. */
  const planted = (name: string, item: object) =>
    collection(database, name).put({ id: nextId(), ...item }).id;

  const group = row('SELECT id FROM im_group WHERE owner = ?');
  const shift = record('attendance_groups', { tenantId });
  const document = record('cloud_nodes', { name: '本周待办' });
  const tree = treeOf(context);
  const node = tree.nodes.get(document) ?? missing('document');
  const task = await make('/task', { title: '任务' });
  await make(`/task/${task}/subtasks`, { title: '子任务' });
  await make(`/task/${task}/comments`, { content: '评论' });
  const partOfTask = (list: string) =>
    row(`SELECT item ->> '$.${list}[0].id' AS id FROM tasks WHERE id = ?`, task);
  const post = row('SELECT id FROM circle_post WHERE author = ?');
  await make(`/circle/posts/${post}/comments`, { content: '评论' });
  const persona = await make('/persona/create', { type: 'assistant', name: '助手' });
  const work = workOf(context).begin(personasOf(context).require(owner.id, persona), '周报').id;
  // Nothing may be stored by itself while the test watches for changes.
  workOf(context).stop();

  return {
    group,
    shift,
    document,
    task,
    post,
    persona,
    work,
    subtask: partOfTask('subtasks'),
    remark: partOfTask('comments'),
    bot: APPLICATION_BOTS[0]?.appId ?? '',
    department: record('departments', { tenantId }),
    teamSpace: record('cloud_spaces', { spaceType: 'TEAM' }),
    knowledgeBase: tree.spaces.find().flatMap(space => space.knowledgeBaseId ?? [])[0] ?? '',
    file: record('cloud_nodes', { nodeType: 'FILE' }),
    starred: record('cloud_nodes', { name: '新人入职指南' }),
    version: record('cloud_versions', { title: node.name }),
    binned: tree.nodes.put({ ...node, id: nextId(), isInBin: true }).id,
    event: record('schedules', { organizerId: owner.id, isRecurring: true }),
    approval: planted('approvals', { tenantId, applicantId: '1', status: 0, createdAt: 0 }),
    card: record('interactive_cards', { userId: owner.id }),
    word: planted('sensitive_words', { tenantId, word: '词', action: 'LOG' }),
    dayOff: planted('attendance_special_dates', { tenantId, groupId: shift, specialDate: '' }),
    invitation: planted('company_invitations', { inviteeId: owner.id }),
    conversation: row('SELECT id FROM im_conversation WHERE user_id = ?'),
    message: row('SELECT fingerprint AS id FROM im_message WHERE sender = ?'),
    support: row('SELECT id FROM im_service_session WHERE user_id = ?'),
    comment: row('SELECT id FROM circle_comment WHERE user_id = ?'),
    webhook: await make(`/group/${group}/webhooks`, { name: '机器人' }),
    note: await make('/favorite/note/create', { title: '笔记' }, 'favoriteId'),
    match: await make('/group/faceToFace/join', { code: '1234' }, 'matchId'),
  };
}

async function ask({ httpUrl }: Service, path: string, body: object, caller?: Caller) {
  const reply = await fetch(`${httpUrl}/api${path}`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${caller?.accessToken}` },
    body: JSON.stringify(body),
  });
  const { code, message, value } = asFields(parseJson(await reply.text()));
  if (code !== '000000') throw new Error(`${path}: ${message}`);
  return asFields(value);
}

function missing(what: string): never {
  throw new Error(`The seed has no ${what}`);
}
