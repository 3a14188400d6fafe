/** Keeps the newest error reports that phones send. They carry no token and may come from anybody. */

import type { Hono } from 'hono';
import { sanitizeText } from '../../src/core/reporting/sanitize';
import type { Context } from '../context';
import type { Feature } from '../feature';
import { bodyOf, success } from '../replies';

const KEPT = 1000;

export const clientLog = (context: Context): Feature => ({
  publicApi: api => addClientLog(api, context),
});

function addClientLog(api: Hono, { database, now }: Context): void {
  database.exec(`
    CREATE TABLE IF NOT EXISTS client_reports (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      at INTEGER NOT NULL,
      report TEXT NOT NULL
    )`);

  api.post('/client-log', async request => {
    // Phones mask them as well; what is stored must not depend on that.
    const report = JSON.stringify(await bodyOf(request, { bytes: 64 * 1024 }), (_, value) =>
      typeof value === 'string' ? sanitizeText(value) : value,
    );
    const { lastInsertRowid } = database
      .prepare('INSERT INTO client_reports (at, report) VALUES (?, ?)')
      .run(now(), report);
    database
      .prepare('DELETE FROM client_reports WHERE id <= ?')
      .run(Number(lastInsertRowid) - KEPT);
    return success();
  });
}

/** Newest first. */
export const clientReports = ({ database }: Context): unknown[] =>
  database
    .prepare('SELECT at, report FROM client_reports ORDER BY id DESC')
    .all()
    .map(({ at, report }) => ({ at, ...JSON.parse(String(report)) }));
