/**
 * Customer service: a conversation with the assistant, and round it a session. The assistant answers
 * what it knows; who asks for a person waits a moment until one takes over.
 */

import type { SQLOutputValue } from 'node:sqlite';
import { CustomMsgType, MsgTypeCode } from '../../src/core/messages/kinds';
import { asNumber } from '../../src/core/read';
import { TypeuEnum } from '../../src/im/connection/protocol';
import type { Context } from '../context';
import type { Feature } from '../feature';
import { postedLongAgo } from '../im/seed/seed';
import { CUSTOMER_SERVICE, nameOf } from '../people/people';
import { bodyOf, Refusal, success } from '../replies';
import { timed } from '../ticking';

type Status = 'BOT' | 'WAITING' | 'AGENT' | 'CLOSED';
type Speaker = 'bot' | 'agent' | 'system';

interface Session {
  id: number;
  userId: string;
  status: Status;
  agent: string | null;
  rating: number | null;
}

const AGENT = '小满';
const RATE = '请为本次服务评价';
const AGENT_ARRIVES_AFTER = 3_000;

/** The first rule that fits answers. */
const ANSWERS: readonly (readonly [RegExp, string])[] = [
  [/密码/, '忘记密码时，请在登录页选择“密码登录”，点击“设置密码”，用手机验证码重新设置。'],
  [/撤回/, '长按自己发送的消息，两分钟内可以撤回。'],
  [/群/, '在首页右上角点击“+”，选择“发起群聊”，再选择好友即可。'],
  [/好友/, '在首页右上角点击“+”，选择“添加好友”，输入对方的手机号即可。'],
  [/[你您]好/, '您好，请问有什么可以帮您？'],
];
const NO_ANSWER = {
  bot: '这个问题我还不会回答。您可以换个说法，或点击“转人工”联系客服人员。',
  agent: '收到，我先为您记录下来，处理后会在这里回复您。',
};

export function customerService(context: Context): Feature {
  const { database, accounts, changes, im } = context;
  database.exec(`
    CREATE TABLE IF NOT EXISTS im_service_session (
      /** Short on purpose: clients compare these as numbers. */
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      user_id TEXT NOT NULL,
      status TEXT NOT NULL,
      agent TEXT,
      rating INTEGER
    );
    CREATE INDEX IF NOT EXISTS im_service_session_user ON im_service_session (user_id);`);
  const insert = database.prepare(
    `INSERT INTO im_service_session (user_id, status) VALUES (?, 'BOT') RETURNING *`,
  );
  const newest = database.prepare(
    'SELECT * FROM im_service_session WHERE user_id = ? ORDER BY id DESC LIMIT 1',
  );
  const one = database.prepare('SELECT * FROM im_service_session WHERE id = ? AND user_id = ?');
  const update = database.prepare(
    'UPDATE im_service_session SET status = ?, agent = ?, rating = ? WHERE id = ?',
  );
  const arrivals = new Set<NodeJS.Timeout>();

  function current(userId: string): Session | undefined {
    const row = newest.get(userId);
    return row && toSession(row);
  }

  function find(userId: string, id: unknown): Session {
    const row = one.get(asNumber(id) ?? 0, userId);
    if (!row) throw new Refusal('000404', '客服会话不存在');
    return toSession(row);
  }

  function change(session: Session, to: Partial<Session>): Session {
    const changed = { ...session, ...to };
    update.run(changed.status, changed.agent, changed.rating, changed.id);
    im.send([session.userId], TypeuEnum.CS_SESSION_STATE, { value: describe(changed) });
    return changed;
  }

  function say(
    { id, userId, agent }: Session,
    role: Speaker,
    content: string,
    card?: object,
  ): void {
    const speaker = role === 'agent' && agent ? agent : nameOf(accounts, CUSTOMER_SERVICE);
    const cs = { sessionId: id, role, senderUsername: CUSTOMER_SERVICE, senderName: speaker };
    im.post({
      from: CUSTOMER_SERVICE,
      to: { friendId: userId },
      kind: card ? MsgTypeCode.custom : MsgTypeCode.text,
      content,
      ext: { cs, ...card },
    });
  }

  /** The session that goes on, or a new one. */
  function enter(userId: string): Session {
    const going = current(userId);
    if (going && going.status !== 'CLOSED') return going;
    // Whoever wrote into a closed session is told of the new one.
    const session = change(toSession(insert.get(userId) ?? {}), {});
    say(session, 'bot', '您好，我是澄语客服，请问有什么可以帮您？');
    return session;
  }

  function sendAgent(userId: string): void {
    const arrive = () => {
      arrivals.delete(arrival);
      changes.run(() => {
        const waiting = current(userId);
        if (waiting?.status !== 'WAITING') return;
        const session = change(waiting, { status: 'AGENT', agent: AGENT });
        say(session, 'agent', `您好，我是客服${AGENT}，很高兴为您服务。请问您遇到了什么问题？`);
      });
    };
    const arrival = setTimeout(timed(context, arrive), AGENT_ARRIVES_AFTER);
    arrivals.add(arrival.unref());
  }

  function close(session: Session): void {
    if (session.status === 'CLOSED') return;
    const { agent } = change(session, { status: 'CLOSED' });
    say(session, 'system', '会话已结束，感谢您的咨询。');
    if (agent) say(session, 'system', RATE, ratingCard(session.id, agent));
  }

  function answer(userId: string, content: string): void {
    const session = enter(userId);
    if (session.status === 'WAITING') return;
    const role = session.status === 'AGENT' ? 'agent' : 'bot';
    const known = ANSWERS.find(([pattern]) => pattern.test(content))?.[1];
    say(session, role, known ?? NO_ANSWER[role]);
  }

  for (const { user_id } of database
    .prepare(`SELECT user_id FROM im_service_session WHERE status = 'WAITING'`)
    .all()) {
    sendAgent(String(user_id));
  }

  return {
    seed({ people: [person], hasHistory }) {
      if (!hasHistory || !person) return;
      const { id } = toSession(insert.get(person.id) ?? {});
      update.run('CLOSED', AGENT, null, id);
      const to = { friendId: person.id };
      const card = { kind: MsgTypeCode.custom, content: RATE, ext: ratingCard(id, AGENT) };
      postedLongAgo(context)({ from: CUSTOMER_SERVICE, to, ...card });
    },

    assistants: { [CUSTOMER_SERVICE]: answer },

    stop() {
      for (const arrival of arrivals) clearTimeout(arrival);
    },

    api(api) {
      api.post('/cs/entry', request =>
        success(describe(changes.run(() => enter(request.var.account.id)))),
      );
      api.get('/cs/session/current', request => {
        const session = current(request.var.account.id);
        return success(session && describe(session));
      });
      api.get('/cs/session/:id', request =>
        success(describe(find(request.var.account.id, request.req.param('id')))),
      );
      api.post('/cs/handoff', request => {
        const session = current(request.var.account.id);
        if (session?.status !== 'BOT') return success(session && describe(session));
        const waiting = changes.run(() => change(session, { status: 'WAITING' }));
        sendAgent(session.userId);
        return success(describe(waiting));
      });
      api.post('/cs/close', async request => {
        const { sessionId } = await bodyOf(request);
        changes.run(() => close(find(request.var.account.id, sessionId)));
        return success();
      });
      api.post('/cs/rate', async request => {
        const { sessionId, rating } = await bodyOf(request);
        const session = find(request.var.account.id, sessionId);
        const stars = asNumber(rating) ?? 0;
        if (![1, 2, 3, 4, 5].includes(stars)) throw new Refusal('000400', '评分无效');
        if (session.rating !== null) throw new Refusal('000409', '您已评价过本次服务');
        changes.run(() => change(session, { rating: stars }));
        return success();
      });
    },
  };

  function describe({ id, status, agent, rating }: Session) {
    return {
      sessionId: id,
      status,
      botUsername: CUSTOMER_SERVICE,
      botName: nameOf(accounts, CUSTOMER_SERVICE),
      botAvatar: '',
      agentUsername: '',
      agentName: agent ?? '',
      agentAvatar: '',
      ...(rating !== null && { rating }),
    };
  }
}

const ratingCard = (csSessionId: number, agentName: string) => ({
  customType: CustomMsgType.CS_EVALUATE_CARD,
  csSessionId,
  agentName,
  agentAvatar: '',
});

const toSession = (row: Record<string, SQLOutputValue>): Session => ({
  id: Number(row.id),
  userId: String(row.user_id),
  status: row.status as Status,
  agent: row.agent === null ? null : String(row.agent),
  rating: row.rating === null ? null : Number(row.rating),
});
