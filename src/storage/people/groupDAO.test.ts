import { syncEmitter } from '../../core/events';
import { groupDAO, sqliteService } from '..';

const TEAM = '1234567890123456789';

beforeEach(() => sqliteService.init());
afterEach(async () => {
  syncEmitter.clear();
  await sqliteService.deleteDatabase();
});

test('groups keep long ids, and what is left out takes its default', async () => {
  await groupDAO.batchUpsertGroups([
    { id: TEAM, group_name: 'Team 50%', member_count: 3, organization_id: '9007199254740993' },
    { id: '2', group_name: 'Team', member_count: 30, allow_invites: 0 },
    { id: '3', group_name: 'Old team', deleted: 1 },
  ]);
  expect(await groupDAO.getGroupById(TEAM)).toMatchObject({
    id: TEAM,
    organization_id: '9007199254740993',
    allow_invites: 1,
    max_users: 500,
    owner: null,
    created_at: expect.stringMatching(/^\d{4}-.*Z$/),
  });
  const idsOf = (rows: { id: string }[]) => rows.map(row => row.id);
  expect(idsOf(await groupDAO.getAllGroups()).sort()).toEqual([TEAM, '2']);
  expect(idsOf(await groupDAO.searchGroupsByKeyword('team'))).toEqual(['2', TEAM]);
  expect(idsOf(await groupDAO.searchGroupsByKeyword('%'))).toEqual([TEAM]);
});

test('the conversations of a group follow its name, but never lose theirs', async () => {
  const names = async () =>
    sqliteService.getDatabase().all('SELECT nickname, avatar FROM session ORDER BY id');
  await sqliteService.getDatabase().run(
    `INSERT INTO session (id, user_id, group_id, type, nickname)
     VALUES (1, 'me', ?1, 1, 'Old'), (2, 'you', ?1, 1, ' ')`,
    [TEAM],
  );
  const announced = jest.fn();
  syncEmitter.on('sessionsChanged', announced);

  await groupDAO.upsertGroup({ id: TEAM, group_name: ' Team ' }, false);
  expect(await names()).toEqual([
    { nickname: 'Old', avatar: '' },
    { nickname: 'Team', avatar: '' },
  ]);
  expect(announced).not.toHaveBeenCalled();

  const renamed = { nickname: 'New', avatar: 'n.png' };
  await groupDAO.upsertGroupAndRefreshSession({ id: TEAM, group_name: 'New', avatar: 'n.png' });
  expect(await names()).toEqual([renamed, renamed]);
  await groupDAO.upsertGroupAndRefreshSession({ id: TEAM, group_name: ' ' });
  expect(await names()).toEqual([renamed, renamed]);
  expect(announced).toHaveBeenCalledTimes(2);
});

test('members: administrators first, and they go with their group', async () => {
  await groupDAO.batchUpsertMembers([
    { group_id: TEAM, user_id: 'first', created_at: '2024-01-01T00:00:00.000Z' },
    { group_id: TEAM, user_id: 'second', created_at: '2024-01-02T00:00:00.000Z' },
    { group_id: '2', user_id: 'first' },
  ]);
  await groupDAO.updateMemberAdmin(TEAM, 'second', 1);
  expect(await groupDAO.getMembersByGroup(TEAM)).toMatchObject([
    { group_id: TEAM, user_id: 'second', status: 1 },
    { group_id: TEAM, user_id: 'first' },
  ]);
  await groupDAO.deleteGroup(TEAM);
  expect(await groupDAO.getMembersByGroup(TEAM)).toEqual([]);
  expect(await groupDAO.getMembersByGroup('2')).toHaveLength(1);
});
