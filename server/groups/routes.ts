/** Group and member lists over HTTP. */

import { beijingTime } from '../../src/core/beijingTime';
import type { Api, Context } from '../context';
import { readCount } from '../paging';
import { findPerson } from '../people';
import { Refusal, success } from '../replies';

const LARGEST_PAGE = 200;

export function addGroupRoutes(api: Api, { database, accounts }: Context): void {
  // Oldest first: who has just created a group looks for the last one of that name.
  const groups = database.prepare(
    `SELECT g.*, (SELECT count(*) FROM im_member c WHERE c.group_id = g.id) AS member_count
     FROM im_member m JOIN im_group g ON g.id = m.group_id WHERE m.user_id = ? ORDER BY g.id`,
  );
  api.get('/group/getMyGroupList', request =>
    success(
      groups.all(request.var.account.id).map(row => ({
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

  const isMember = database.prepare('SELECT 1 FROM im_member WHERE group_id = ? AND user_id = ?');
  const members = database.prepare(
    `SELECT m.*, g.owner FROM im_member m JOIN im_group g ON g.id = m.group_id
     WHERE m.group_id = ? ORDER BY m.user_id <> g.owner, m.id LIMIT ? OFFSET ?`,
  );
  api.get('/group/getGroupMember', request => {
    const { groupId = '', page, size } = request.req.query();
    if (!isMember.get(groupId, request.var.account.id)) {
      throw new Refusal('000403', '你不在该群聊中');
    }
    const limit = readCount(size, 100, LARGEST_PAGE);
    const offset = (readCount(page, 1, Number.MAX_SAFE_INTEGER) - 1) * limit;
    return success(
      members.all(groupId, limit, offset).map(row => {
        const userId = String(row.user_id);
        const person = findPerson(accounts, userId);
        return {
          id: BigInt(String(row.id)),
          groupId: BigInt(groupId),
          userId,
          status: 1,
          administrator: row.administrator,
          remarkName: row.remark_name,
          invited: row.invited_by,
          createdAt: beijingTime(Number(row.joined_at)),
          userNickname: person?.nickname ?? '',
          userAvatar: person?.avatar ?? '',
          isOwner: row.owner === userId,
          roleId: person?.roleId,
        };
      }),
    );
  });
}
