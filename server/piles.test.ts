/**
 * What one person can pile upon another, by the tables of the database. Whoever adds a table says
 * here how much of it others can add to what somebody is shown, or that they can't.
 */
import { asTexts, type Fields } from '../src/core/read';
import { LONGEST_TEXT } from '../src/core/textLimits';
import { LONGEST_COMMENT } from '../src/im/circle/records';
import { TypeuEnum } from '../src/im/connection/protocol';
import { companiesOf } from './accounts/companies';
import { treeOf } from './cloud/tree';
import { groupsOf } from './groups/groups';
import { PASSWORD } from './seed';
import { openOffice, type TestOffice } from './testing/office';
import type { TestPhone } from './testing/testPhone';

/** Only the person, their company's administrators or the service itself add to these. */
const OWN = `abuse_reports accounts assistant_memories assistant_tasks attendance_days
  attendance_former_members attendance_groups attendance_members attendance_settings
  attendance_special_dates captchas chat_policies client_reports cloud_favorites cloud_shares
  companies customer_codes departments disabled_tenant_apps favorites feedback
  former_refresh_tokens group_webhooks guesses hash_ids id_reserve im_absent_mute im_blocked
  im_code_holder im_conversation_remark im_deleted_message im_done im_forgotten im_group
  im_left_groups im_login im_service_session im_stay interactive_cards members objects
  personas push_phones reminders removed_members sensitive_words sessions sms_codes task_ids
  token_key user_personas webConfig workbenches`;
/** They count what somebody may do so many times a day. */
const ALLOWANCES = `circle_publications cloud_grants cloud_versions_by_hand friend_applications
  group_foundings meet_matches people_searches profile_changes schedule_guests schedule_invitations
  schedule_moves square_attempts task_assignees task_assignments`;
/** Colleagues fill the spaces of their team, each up to the share that owners have. */
const OF_A_TEAM = 'cloud_histories cloud_nodes cloud_spaces cloud_texts';
/** Of each person one at most: a like, a friendship, an invitation that is still open. */
const ONE_EACH = 'circle_like company_invitations im_friend meet_profiles meet_requests';
/** People write to and call each other as much as they like. Phones read it page by page. */
const TALK = 'calls im_change im_message';

interface Pile {
  table: string;
  /** In SQL, of the rows that the other person is shown. */
  shown: string;
  most: number;
  add(count: number): Promise<unknown>;
}

let office: TestOffice;
let phone: TestPhone;
let [pusher, victim, stranger] = ['', '', ''];
let [victimsGroup, victimsPost, document, saasToken] = ['', '', '', ''];

beforeAll(async () => {
  office = await openOffice({ clock: () => Date.parse('2026-03-02T12:00:00+08:00') });
  [pusher, victim] = office.ids;
  const { accounts } = office.service.context;
  stranger = accounts.byPhone('13800000005')?.id ?? '';
  phone = await office.phone(pusher);
  // From then on it is known what this phone misses.
  await (await office.phone(victim)).leave();

  const groups = groupsOf(office.service.context);
  victimsGroup = groups.create('读书会', victim);
  groups.addMember(victimsGroup, victim);
  const post = { content: '你好', visibilityType: 'ALL_FRIENDS' };
  victimsPost = String((await office.request(victim, '/circle/posts', post)).value);
  const draft = { name: '纪要', nodeType: 'DOCUMENT' };
  document = asTexts((await ask('/cloud-doc/nodes/folder', draft)).value, 'id').id;
  const signIn = { phone: accounts.byId(pusher)?.phone, password: PASSWORD };
  ({ saasToken } = asTexts(
    (await office.request(pusher, '/auth/login', signIn)).value,
    'saasToken',
  ));
});
afterAll(() => office.service.stop());

const ask = (path: string, body: Fields) => office.request(pusher, path, body);
const naming = (column: string) => `instr(${column}, :victim)`;
const aMeeting = (count: number) => ({
  title: `${count}`,
  startsAt: '2026-03-03T01:00:00Z',
  endsAt: '2026-03-03T02:00:00Z',
  attendeeUserIds: [victim],
});

const PILES: Pile[] = [
  {
    table: 'im_friend_application',
    shown: 'receiver = :stranger',
    most: 1,
    add: count => phone.ask(TypeuEnum.FRIEND_APPLY, { username: stranger, message: `${count}` }),
  },
  {
    table: 'im_join_request',
    shown: 'group_id = :victimsGroup',
    most: 1,
    add: count => phone.ask(TypeuEnum.JOIN_GROUP, { groupId: victimsGroup, message: `${count}` }),
  },
  ...['im_member', 'im_conversation'].map(table => ({
    table,
    shown: 'user_id = :victim',
    most: 51,
    add: (count: number) =>
      phone.ask(TypeuEnum.CREATE_GROUP, { group: { groupName: `${count}`, members: [victim] } }),
  })),
  {
    table: 'im_push',
    shown: naming('login_id'),
    most: 1000,
    add: async count => office.service.context.im.send([victim], TypeuEnum.MODIFY_GROUP, { count }),
  },
  {
    table: 'im_push',
    shown: `typeu = ${TypeuEnum.USER_PROFILE_CHANGED} AND ${naming('login_id')}`,
    most: 30,
    add: count => office.request(pusher, `/user/updateUserNickname?nickname=${count}`),
  },
  {
    table: 'schedules',
    shown: naming('item'),
    most: 50,
    add: count => ask('/schedules', aMeeting(count)),
  },
  {
    table: 'tasks',
    shown: naming('item'),
    most: 100,
    add: count => ask('/task', { title: `${count}`, assigneeId: victim }),
  },
  ...['circle_comment', 'circle_notification'].map(table => ({
    table,
    shown: 'post_id = :victimsPost',
    most: 100,
    add: (count: number) => ask(`/circle/posts/${victimsPost}/comments`, { content: `${count}` }),
  })),
  {
    table: 'circle_post',
    shown: 'author = :pusher',
    most: 100,
    add: count => ask('/circle/posts', { content: `${count}`, visibilityType: 'ALL_FRIENDS' }),
  },
  {
    table: 'cloud_recent',
    shown: naming('item'),
    most: 100,
    async add(count) {
      const tenantId = String(companiesOf(office.service.context).of(pusher)[0]?.tenantId);
      const caller = { userId: pusher, tenantId };
      const { createSpace, createNode } = treeOf(office.service.context);
      const { id: spaceId } = createSpace(caller, { name: '资料', spaceType: 'TEAM' });
      const folder = { spaceId, parentId: null, nodeType: 'FOLDER', name: `${count}` } as const;
      const { id } = createNode(caller, folder);
      await fetch(`${office.service.httpUrl}/api/cloud-doc/nodes/${id}/permissions`, {
        method: 'POST',
        headers: {
          Authorization: `Bearer ${await office.token(pusher)}`,
          'X-Tenant-Id': tenantId,
        },
        body: JSON.stringify({ permissions: [{ subjectId: victim, permissionType: 1 }] }),
      });
    },
  },
  {
    table: 'cloud_versions',
    shown: 'true',
    most: 50,
    add: () => ask(`/cloud-doc/nodes/${document}/versions`, {}),
  },
  {
    table: 'square_listings',
    shown: 'true',
    most: 20,
    async add() {
      const groups = groupsOf(office.service.context);
      const groupId = groups.create('摄影', pusher);
      groups.addMember(groupId, pusher);
      await ask('/groupSquare/open', { groupId, joinMode: 0 });
    },
  },
  {
    table: 'approvals',
    shown: 'true',
    most: 100,
    add: () =>
      fetch(`${office.service.httpUrl}/flowable/approval/apply`, {
        method: 'POST',
        headers: { Authorization: `Bearer ${saasToken}` },
        body: JSON.stringify({ kind: '请假', reason: '事假' }),
      }),
  },
];

test('of every table it is said what others can add to it', () => {
  const { database } = office.service.context;
  const tables = database.prepare(`SELECT name FROM sqlite_master WHERE type = 'table'`).all();
  const known = [OWN, ALLOWANCES, OF_A_TEAM, ONE_EACH, TALK].join(' ').split(/\s+/);
  const named = new Set([...known, ...PILES.map(({ table }) => table), 'sqlite_sequence']);
  expect(tables.map(({ name }) => String(name)).filter(name => !named.has(name))).toEqual([]);
});

test.each(PILES)('nobody is shown more than $most of $table because of one person', async pile => {
  const { table, shown, most, add } = pile;
  const count = office.service.context.database.prepare(
    `SELECT count(*) AS count FROM ${table} WHERE ${shown}`,
  );
  count.setAllowUnknownNamedParameters(true);
  for (let added = 0; added < most + 5; added += 1) await add(added);
  const whose = { pusher, victim, stranger, victimsGroup, victimsPost };
  const { count: rows } = count.get(whose) ?? {};
  expect(Number(rows)).toBeGreaterThan(0);
  expect(Number(rows)).toBeLessThanOrEqual(most);
});

test('a list of tasks, a month of events and a page of posts stay short enough to be sent', async () => {
  const long = '长'.repeat(LONGEST_TEXT);
  const texts = { description: long, sourceSnapshot: long };
  const answers = await Promise.all([
    ask('/task', { title: '周报', assigneeId: stranger, ...texts }),
    ask('/schedules', { ...aMeeting(1), attendeeUserIds: [stranger], ...texts }),
  ]);
  expect(answers.map(({ code }) => code)).toEqual(['000413', '000413']);

  const post = { content: '早', visibilityType: 'ALL_FRIENDS' };
  const { value: id } = await office.request(victim, '/circle/posts', post);
  const content = '长'.repeat(LONGEST_COMMENT);
  const codes = new Set<unknown>();
  for (let said = 0; said < 20_000; said += LONGEST_COMMENT) {
    codes.add((await ask(`/circle/posts/${id}/comments`, { content })).code);
  }
  expect([...codes]).toEqual(['000000', '000400']);
});
