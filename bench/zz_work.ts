import { messageDAO, sqliteService, syncDAO, MessageLocalStatus, type NewMessage } from '../src/storage';
import { openDatabase } from '../src/platform/database';
import { SCHEMA } from '../src/storage/schema';

const N = 9000;
let made = 0;
const OWN = '1000000000000000001';
const rows = (n: number, peer = '1000000000000000002'): NewMessage[] => Array.from({ length: n }, () => {
  made += 1;
  return {
    msg_from: peer, msg_to: OWN, group_id: null, cmd_id: null,
    msg_seq: String(1_700_000_000_000_000_000n + BigInt(made)), msg_content: '明天上午十点开会，请带上报告和样品，地点在三楼会议室。' + made,
    send_time: new Date(1_700_000_000_000 + made * 1000).toISOString().slice(0, 19).replace('T', ' '),
    msg_type: 0, finger_print: crypto.randomUUID(), ext: null, combine_id: `${OWN}-${peer}`, server_id: String(1_700_000_000_000_000_000n + BigInt(made)),
    local_status: 1, is_recall: 0, seq_local: 0,
  };
});
const event = (m: NewMessage) => ({ eventType: 'MESSAGE_UPSERT', entityKey: m.finger_print, payload: {
  id: m.server_id, msgFrom: m.msg_from, msgTo: m.msg_to, msgSeq: m.msg_seq, msgContent: m.msg_content, sendTime: Date.parse(m.send_time!.replace(' ', 'T') + '+08:00'),
  msgType: 0, fingerPrint: m.finger_print, isRecall: 0 } });

const quote = (v: unknown) => v === null || v === undefined ? 'NULL' : typeof v === 'number' ? String(v) : `'${String(v).replaceAll("'", "''")}'`;
export async function result() {
  await sqliteService.init();
  const db = sqliteService.database();
  const columns = Object.keys(SCHEMA.im_message_send.columns).filter(c => c !== 'id');
  const values = (m: any) => columns.map(c => m[c]);
  const into = `INSERT INTO im_message_send (${columns})`;
  const ways: Record<string, (r: NewMessage[]) => Promise<unknown>> = {
    json: r => db.transaction(tx => tx.run(`${into} SELECT ${columns.map((_, i) => `value ->> ${i}`)} FROM json_each(?)`, [JSON.stringify(r.map(values))])),
    async text(r) {
      const sqls: string[] = [];
      for (let i = 0; i < r.length; i += 1000) sqls.push(`${into} VALUES ${r.slice(i, i + 1000).map(m => `(${values(m).map(quote)})`)}`);
      await db.transaction(async tx => { for (const s of sqls) await tx.run(s); });
    },
    async bound(r) {
      await db.transaction(async tx => { for (let i = 0; i < r.length; i += 1000) { const s = r.slice(i, i + 1000);
        await tx.run(`${into} VALUES ${s.map(m => `(${columns.map(() => '?')})`)}`, s.flatMap(values) as any); } });
    },
    history: r => messageDAO.batchInsert(r),
    async sync(r) {
      for (let i = 0; i < r.length; i += 3000) await syncDAO.applyPage(r.slice(i, i + 3000).map(event), '1');
    },
  };
  const times: Record<string, number[]> = {};
  for (let round = 0; round < 5; round++) for (const [name, way] of Object.entries(ways)) {
    await db.run('DELETE FROM im_message_send');
    const r = rows(N);
    const start = performance.now();
    await way(r);
    (times[name] ??= []).push(performance.now() - start);
  }
  return Object.fromEntries(Object.entries(times).map(([n, t]) => [n, Math.round(N / t.sort((a, b) => a - b)[2]! * 1000) + ' ' + t.map(Math.round)]));
}
