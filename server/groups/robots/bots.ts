/** An application bot is installed in a group by being one of its members. */

import { companiesOf } from '../../accounts/companies';
import type { Api, Context } from '../../context';
import { pageOf } from '../../records/paging';
import { Refusal, success } from '../../replies';
import { groupsOf } from '../groups';
import { membershipOf } from '../membership';
import { APPLICATION_BOTS } from './catalogue';

export function addBotRoutes(api: Api, context: Context): void {
  const { changes, im } = context;
  const groups = groupsOf(context);
  const membership = membershipOf(context);

  for (const path of ['/bots/*', '/groups/:groupId/bots/*']) {
    api.use(path, (request, next) => {
      const tenantId = request.req.query('organizationId');
      if (!tenantId || !companiesOf(context).find(request.var.account.id, { tenantId })) {
        throw new Refusal('000403', '你不是该企业的成员');
      }
      return next();
    });
  }

  api.get('/bots', request => {
    const { keyword = '', page, pageSize } = request.req.query();
    const found = APPLICATION_BOTS.filter(({ displayName }) => displayName.includes(keyword));
    return success(pageOf(found, { pageNo: page, pageSize }));
  });

  api.get('/bots/:appId', request => success(findBot(request.req.param('appId'))));

  api.get('/groups/:groupId/bots', request => {
    const group = groups.enter(request.req.param('groupId'), request.var.account.id);
    return success(APPLICATION_BOTS.filter(bot => groups.roleIn(group, bot.botUsername)));
  });

  api.on(['POST', 'DELETE'], '/groups/:groupId/bots/:appId', request => {
    const userId = request.var.account.id;
    const group = groups.enter(request.req.param('groupId'), userId, ['owner']);
    const { botUsername, greeting } = findBot(request.req.param('appId'));
    const isInstalled = groups.roleIn(group, botUsername) !== undefined;
    changes.run(() => {
      if (request.req.method === 'DELETE') {
        if (isInstalled) membership.expel(group, [botUsername], userId);
      } else if (!isInstalled) {
        membership.admit(group, [botUsername], { invitedBy: userId });
        im.post({ from: botUsername, to: { groupId: group.id }, content: greeting });
      }
    });
    return success();
  });
}

function findBot(appId: string) {
  const bot = APPLICATION_BOTS.find(bot => bot.appId === appId);
  if (!bot) throw new Refusal('000404', '机器人不存在或已下架');
  return bot;
}
