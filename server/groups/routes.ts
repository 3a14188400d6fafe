/** Group and member lists, codes and applications over HTTP. */

import { asText } from '../../src/core/read';
import { beijingTime } from '../../src/core/time/beijingTime';
import type { Api, Context } from '../context';
import { hashIdsOf } from '../people/hashIds';
import { nameOf } from '../people/people';
import { pageOf, readCount } from '../records/paging';
import { bodyOf, Refusal, success } from '../replies';
import { groupsOf, MANAGERS } from './groups';
import { describeMember } from './members';

const LARGEST_PAGE = 200;
const LONGEST_NAME = 30;

export function addGroupRoutes(api: Api, context: Context): void {
  const { database, accounts, now } = context;
  const groups = groupsOf(context);
  const hashIds = hashIdsOf(context);

  // Oldest first: who has just created a group looks for the last one of that name.
  const groupsOfUser = database.prepare(
    `SELECT g.*, (SELECT count(*) FROM im_member c WHERE c.group_id = g.id) AS member_count
     FROM im_member m JOIN im_group g ON g.id = m.group_id WHERE m.user_id = ? ORDER BY g.id`,
  );
  api.get('/group/getMyGroupList', request =>
    success(
      groupsOfUser.all(request.var.account.id).map(row => ({
        id: BigInt(String(row.id)),
        groupName: row.name,
        owner: row.owner,
        announcement: row.announcement,
        isPublic: row.is_public,
        approval: row.approval,
        allowInvites: row.allow_invites,
        forbidden: row.forbidden,
        memberCount: row.member_count,
        maxUsers: row.max_users,
        avatar: row.avatar,
        createdAt: beijingTime(Number(row.created_at)),
        updatedAt: beijingTime(Number(row.updated_at)),
      })),
    ),
  );

  const members = database.prepare(
    `SELECT m.*, g.owner FROM im_member m JOIN im_group g ON g.id = m.group_id
     WHERE m.group_id = ? ORDER BY m.user_id <> g.owner, m.id LIMIT ? OFFSET ?`,
  );
  api.get('/group/getGroupMember', request => {
    const { groupId = '', page, size } = request.req.query();
    groups.enter(groupId, request.var.account.id);
    const limit = readCount(size, 100, LARGEST_PAGE);
    const offset = (readCount(page, 1, Number.MAX_SAFE_INTEGER) - 1) * limit;
    return success(
      members.all(groupId, limit, offset).map(row => ({
        ...describeMember(accounts, groupId, String(row.user_id)),
        id: BigInt(String(row.id)),
        administrator: row.administrator,
        remarkName: row.remark_name,
        invited: row.invited_by,
        createdAt: beijingTime(Number(row.joined_at)),
        isOwner: row.owner === row.user_id,
      })),
    );
  });

  api.post('/group/editGroupRemarkName', async request => {
    const { groupId, remarkName } = await bodyOf(request);
    const userId = request.var.account.id;
    const { id } = groups.enter(asText(groupId) ?? '', userId);
    const name = asText(remarkName) ?? '';
    if (name.length > LONGEST_NAME) throw new Refusal('000400', '群昵称过长');
    groups.setRemarkName(id, userId, name);
    return success();
  });

  const muted = database.prepare(
    'SELECT user_id FROM im_member WHERE group_id = ? AND muted_until > ? ORDER BY id',
  );
  api.post('/group/getGroupMutePage', async request => {
    const body = await bodyOf(request);
    const { id } = groups.enter(asText(body.groupId) ?? '', request.var.account.id, MANAGERS);
    const found = muted
      .all(id, now())
      .map(row => describeMember(accounts, id, String(row.user_id)));
    return success(pageOf(found, body));
  });

  api.get('/group/getGroupShareMessage', request => {
    const group = groups.enter(request.req.query('groupId') ?? '', request.var.account.id);
    // The code invites whoever sees it.
    const mayInvite = group.allowInvites || group.role !== 'member';
    return success(mayInvite ? { hashId: hashIds.of(group.id) } : {});
  });

  // A code that was drawn before its hash id came holds the bare id. That can be guessed, so it
  // only lets the person apply, and tells them nothing of a private group.
  api.get('/group/getGroupByHashId', request => {
    const code = request.req.query('hashId') ?? '';
    const resolved = hashIds.resolve(code);
    const id = resolved ?? code;
    if (!groups.exists(id)) return success();
    const userId = request.var.account.id;
    if (resolved) groups.noteCodeHolder(id, userId);
    const group = groups.find(id);
    const mayKnow = resolved || group.isPublic || groups.roleIn(group, userId);
    return success({ id: BigInt(id), groupName: mayKnow ? group.name : '群聊' });
  });

  api.post('/groupSquare/applyPage', async request => {
    const body = await bodyOf(request);
    const { id } = groups.enter(asText(body.groupId) ?? '', request.var.account.id, MANAGERS);
    const { data, total } = pageOf(groups.requests(id), body);
    return success({
      data: data.map(it => ({ ...it, userNickname: nameOf(accounts, it.userId) })),
      total,
    });
  });
}
