/** Administrators keep the list of sensitive words; nothing here applies it. */
import { asList, asOneOf, asText } from '../../src/core/read';
import type { Api, Context } from '../context';
import { pageOf } from '../records/paging';
import { bodyOf, Refusal, success } from '../replies';
import { checksOf, readName } from './checks';
import { type SensitiveWord, sensitiveWordsOf } from './sensitiveWords';

/** Of one company. A list that others have gathered has some thousands. */
const MOST_WORDS = 20_000;

export function addSensitiveWordRoutes(api: Api, context: Context): void {
  const checks = checksOf(context);
  const words = sensitiveWordsOf(context);
  const wordsOf = (tenantId: number) =>
    words.find(word => word.tenantId === tenantId, `"tenantId":${tenantId}`);

  api.get('/chat/sensitiveWord/list', ({ req, var: { account } }) => {
    const { tenantId } = checks.caller(account, req.query('organizationId'), 'admin');
    const newestFirst = wordsOf(tenantId)
      .reverse()
      .map(({ id, word, action }) => ({ id: BigInt(id), word, action }));
    return success(pageOf(newestFirst, req.query()));
  });

  api.post('/chat/sensitiveWord/add', async request => {
    const { organizationId, word, action } = await bodyOf(request);
    const { tenantId } = checks.caller(request.var.account, organizationId, 'admin');
    add(tenantId, [word], action);
    return success();
  });

  api.post('/chat/sensitiveWord/edit', async request => {
    const { organizationId, id, word, action } = await bodyOf(request);
    const { tenantId } = checks.caller(request.var.account, organizationId, 'admin');
    const entry = find(tenantId, id);
    const others = wordsOf(tenantId).filter(other => other.id !== entry.id);
    words.put({ ...entry, ...read(word, action, new Set(others.map(other => other.word))) });
    return success();
  });

  /** All of them or none. */
  api.post('/chat/sensitiveWord/batchImport', async request => {
    const body = await bodyOf(request, { items: MOST_WORDS });
    const { tenantId } = checks.caller(request.var.account, body.organizationId, 'admin');
    context.changes.run(() => add(tenantId, asList(body.words), 'LOG'));
    return success();
  });

  api.get('/chat/sensitiveWord/delete', ({ req, var: { account } }) => {
    const { tenantId } = checks.caller(account, req.query('organizationId'), 'admin');
    words.remove(find(tenantId, req.query('id')).id);
    return success();
  });

  function find(tenantId: number, id: unknown): SensitiveWord {
    const found = words.get(asText(id) ?? '');
    if (found?.tenantId !== tenantId) throw new Refusal('000404', '敏感词不存在');
    return found;
  }

  function add(tenantId: number, texts: readonly unknown[], action: unknown): void {
    const taken = new Set(wordsOf(tenantId).map(({ word }) => word));
    if (taken.size + texts.length > MOST_WORDS) {
      throw new Refusal('000400', `敏感词不能超过${MOST_WORDS}个`);
    }
    for (const text of texts) {
      const entry = read(text, action, taken);
      words.put({ id: context.nextId(), tenantId, ...entry });
      taken.add(entry.word);
    }
  }
}

function read(text: unknown, code: unknown, taken: ReadonlySet<string>) {
  const word = readName(text, '敏感词');
  const action = asOneOf(code, ['LOG', 'WARN', 'BLOCK']);
  if (!action) throw new Refusal('000400', '无效的处理方式');
  if (taken.has(word)) throw new Refusal('000409', '该敏感词已存在');
  return { word, action };
}
