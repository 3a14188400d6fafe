/** Robots through which other systems write into a group. The token is all that they need. */
import { randomBytes } from 'node:crypto';
import { MsgTypeCode } from '../../../src/core/messages/kinds';
import { asNumber, asText, type Fields } from '../../../src/core/read';
import type { Context } from '../../context';
import { type Feature, shared } from '../../feature';
import { createOnce } from '../../im/connection/commands';
import { checkAvatar, checkName } from '../../people/looks';
import { collection } from '../../records/collection';
import { bodyOf, Refusal, success } from '../../replies';
import { groupsOf } from '../groups';

const LONGEST_CONTENT = 20_000;
/** Cards and notices speak with the service's own voice: an outside system can't send them. */
const KINDS: readonly number[] = [MsgTypeCode.text, MsgTypeCode.markdown];

interface Webhook {
  id: string;
  groupId: string;
  name: string;
  avatar?: string;
  token: string;
  status: 0 | 1;
  /** Owners who have read the token: it changes when one of them leaves the group. */
  seenBy?: string[];
}

const robotsOf = shared(({ database }) =>
  collection<Webhook>(database, 'group_webhooks', { owner: 'groupId' }),
);

export const addWebhook = (context: Context, robot: Omit<Webhook, 'id' | 'token'>) =>
  robotsOf(context).put({ id: context.nextId(), ...robot, token: newToken() });

export function webhooks(context: Context): Required<Pick<Feature, 'api' | 'publicApi'>> {
  const { database, changes, im } = context;
  const groups = groupsOf(context);
  const robots = robotsOf(context);
  const once = createOnce(database);

  function robotOf({ groupId, id }: { groupId: string; id: string }): Webhook {
    const robot = robots.get(id);
    if (robot?.groupId !== groupId) throw new Refusal('000404', '机器人不存在或已删除');
    return robot;
  }

  function shownTo(userId: string, robot: Webhook): Omit<Webhook, 'seenBy'> {
    const { seenBy = [], ...shown } = robot;
    if (!seenBy.includes(userId)) robots.put({ ...robot, seenBy: [...seenBy, userId] });
    return shown;
  }

  groups.onLeave((groupId, userId) => {
    // The group ends with its owner.
    if (groups.find(groupId).owner === userId) return;
    const known = robots.of(groupId).filter(({ seenBy }) => seenBy?.includes(userId));
    for (const robot of known) robots.put({ ...robot, token: newToken(), seenBy: [] });
  });

  function post({ id, groupId, name, avatar }: Webhook, message: Fields): void {
    const content = asText(message.msgContent);
    const kind = asNumber(message.msgType) ?? MsgTypeCode.text;
    if (!content) throw new Refusal('000400', 'msgContent 不能为空', 400);
    if (content.length > LONGEST_CONTENT) throw new Refusal('000413', '消息内容过长', 413);
    if (!KINDS.includes(kind)) throw new Refusal('000400', '不支持的 msgType', 400);
    const from = `webhook_${id}`;
    // A repeated fingerprint is the same message, sent again. It counts for this robot alone.
    const fingerprint = asText(message.fingerPrint);
    if (fingerprint && !once.first(`${from} ${fingerprint}`)) return;
    const ext = { senderName: name, senderAvatar: avatar };
    im.post({ from, senderName: name, to: { groupId }, kind, content, ext });
  }

  return {
    publicApi(api) {
      api.post('/webhook/:token', async request => {
        const message = await bodyOf(request);
        const asked = request.req.param('token');
        const [robot] = robots.find(({ token }) => token === asked, asked);
        if (!robot || !groups.exists(robot.groupId)) {
          throw new Refusal('000404', 'webhook 不存在或已失效', 404);
        }
        if (robot.status !== 1) throw new Refusal('000403', '机器人已禁用', 403);
        changes.run(() => post(robot, message));
        return success();
      });
    },

    api(api) {
      api.use('/group/:groupId/webhooks/*', (request, next) => {
        const { account, checkAgain } = request.var;
        const groupId = request.req.param('groupId');
        const check = () => groups.enter(groupId, account.id, ['owner']);
        check();
        request.set('checkAgain', () => {
          checkAgain?.();
          check();
        });
        return next();
      });
      api.get('/group/:groupId/webhooks', request =>
        success(
          robots
            .of(request.req.param('groupId'))
            .map(robot => shownTo(request.var.account.id, robot)),
        ),
      );
      api.post('/group/:groupId/webhooks', async request => {
        const looks = readLooks(await bodyOf(request));
        const groupId = request.req.param('groupId');
        const robot = addWebhook(context, { groupId, ...looks, status: 1 });
        return success(shownTo(request.var.account.id, robot));
      });
      api.put('/group/:groupId/webhooks/:id', async request => {
        const looks = readLooks(await bodyOf(request));
        robots.put({ ...robotOf(request.req.param()), ...looks });
        return success();
      });
      api.put('/group/:groupId/webhooks/:id/status', async request => {
        const status = asNumber((await bodyOf(request)).status) === 1 ? 1 : 0;
        robots.put({ ...robotOf(request.req.param()), status });
        return success();
      });
      api.put('/group/:groupId/webhooks/:id/token', request =>
        success(
          robots.put({
            ...robotOf(request.req.param()),
            token: newToken(),
            seenBy: [request.var.account.id],
          }).token,
        ),
      );
      api.delete('/group/:groupId/webhooks/:id', request => {
        robots.remove(robotOf(request.req.param()).id);
        return success();
      });
    },
  };
}

const newToken = () => randomBytes(24).toString('hex');

function readLooks(body: Fields): Pick<Webhook, 'name' | 'avatar'> {
  const name = asText(body.name)?.trim();
  if (!name) throw new Refusal('000400', '名称不能为空');
  const avatar = asText(body.avatar);
  return { name: checkName(name), avatar: avatar && checkAvatar(avatar) };
}
