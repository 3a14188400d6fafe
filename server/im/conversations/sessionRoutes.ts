/** A conversation by the id of the caller's own row of it. Phones mostly send commands instead. */
import type { Api, ApiRequest, Context, Place } from '../../context';
import { friendshipsOf } from '../../friends/friendships';
import { Refusal, success } from '../../replies';
import { LAST } from '../chat/messages';
import type { Conversations } from './conversations';

export function addSessionRoutes(api: Api, context: Context, conversations: Conversations) {
  const handle =
    (change: (userId: string, place: Place, query: Partial<Record<string, string>>) => void) =>
    ({ req, var: { account } }: ApiRequest) => {
      const row = conversations.record(req.query('id') ?? '');
      if (row?.userId !== account.id) throw new Refusal('000404', '会话不存在');
      const place = row.friendId ? { friendId: row.friendId } : { groupId: String(row.groupId) };
      context.changes.run(() => change(account.id, place, req.query()));
      return success();
    };

  api.get(
    '/session/editSessionRemark',
    handle((userId, place, { remark = '' }) => {
      conversations.setRemark(userId, place, remark);
      friendshipsOf(context).announce(userId);
    }),
  );
  api.get(
    '/session/editSessionMute',
    handle((userId, place, { mute }) =>
      conversations.prefer(userId, place, { mute: Number(mute) }),
    ),
  );
  api.get(
    '/session/readSession',
    handle((userId, place) => conversations.read(userId, place, LAST)),
  );
  api.post('/session/deleteSession', handle(conversations.hide));
}
