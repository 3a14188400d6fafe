/** Reading and saving documents, and their versions. */
import { LARGEST_DOCUMENT, TOO_LARGE } from '../../src/cloud/document/limits';
import type { CloudPermissionType } from '../../src/cloud/records';
import { asTexts } from '../../src/core/read';
import { beijingTime } from '../../src/core/time/beijingTime';
import { bySteps } from '../beside/steps';
import { nextTurn } from '../beside/turns';
import type { Api, Context } from '../context';
import { dailyAllowance } from '../records/allowance';
import { bodyOf, Refusal, success } from '../replies';
import { documentsOf, readWords, type Text, type Version } from './documents';
import { marksOf } from './marks';
import { notFound, rightsOf } from './rights';
import { safeHtmlOf } from './safeHtml';
import { type Caller, type Node, readName } from './tree';

const EXCERPT = 300;
/** Each holds the whole text, and stays as long as the document. */
const DAILY_VERSIONS = 50;

export function addContentRoutes(api: Api, context: Context): void {
  const rights = rightsOf(context);
  const { callerOf } = rights;
  const documents = documentsOf(context);
  const versionsByHand = dailyAllowance(context, 'cloud_versions_by_hand', DAILY_VERSIONS);

  function documentOf(caller: Caller, id: string, needed: CloudPermissionType): Node {
    const node = rights.node(caller, id, needed);
    if (node.nodeType !== 'DOCUMENT') throw notFound();
    return node;
  }

  async function show({ userId, tenantId }: Caller, text: Text) {
    marksOf(context).recent.add(userId, text.id);
    // A large one takes its time to be read, to be made into a page and to be sent.
    await nextTurn();
    const safeHtml = await safeHtmlOf(context, text);
    await nextTurn();
    return success({ ...text, nodeId: text.id, tenantId, schemaVersion: 1, safeHtml });
  }

  api.get('/cloud-doc/nodes/:id/content', request => {
    const caller = callerOf(request);
    return show(caller, documents.textOf(documentOf(caller, request.req.param('id'), 'READ')));
  });

  api.post('/cloud-doc/nodes/:id/content', async request => {
    const caller = callerOf(request);
    const body = await bodyOf(request, {
      bytes: LARGEST_DOCUMENT,
      text: LARGEST_DOCUMENT,
      refusal: `${TOO_LARGE}，无法保存`,
    });
    const { expectedRevision, contentJson } = asTexts(body, 'expectedRevision', 'contentJson');
    documentOf(caller, request.req.param('id'), 'EDIT');
    const plainText = await readWords(contentJson);
    // Once more: it may have been deleted meanwhile. Nothing is awaited from here to the writing.
    const node = documentOf(caller, request.req.param('id'), 'EDIT');
    const title = readName(body.title ?? node.name);
    const written = { title, contentJson, plainText, expectedRevision };
    return show(caller, documents.write(node, caller.userId, written));
  });

  api.get('/cloud-doc/nodes/:id/versions', async request => {
    const node = documentOf(callerOf(request), request.req.param('id'), 'READ');
    return success(await bySteps(documents.versionsOf(node), one => showVersion(node, one)));
  });

  api.post('/cloud-doc/nodes/:id/versions', request => {
    const caller = callerOf(request);
    const node = documentOf(caller, request.req.param('id'), 'EDIT');
    if (!versionsByHand.take(caller.userId)) {
      throw new Refusal('000429', '今天保存的版本过多，请明天再试');
    }
    const kind = { versionType: 'MANUAL', versionName: request.req.query('versionName') } as const;
    return success(showVersion(node, documents.addVersion(documents.textOf(node), kind)));
  });

  // As a new revision: what it replaces stays among the versions. The name is the document's own.
  api.post('/cloud-doc/nodes/:id/versions/:versionId/restore', async request => {
    const caller = callerOf(request);
    const { id, versionId } = request.req.param();
    const version = documents.versionOf(documentOf(caller, id, 'EDIT'), versionId);
    if (!version) throw new Refusal('000404', '该版本不存在');
    const { contentJson } = version;
    const plainText = await readWords(contentJson);
    const node = documentOf(caller, id, 'EDIT');
    const written = { title: node.name, contentJson, plainText };
    return show(caller, documents.write(node, caller.userId, written));
  });
}

const showVersion = (node: Node, { contentJson, plainText, createdAt, ...version }: Version) => ({
  ...version,
  nodeId: node.id,
  tenantId: node.tenantId,
  plainText: [...plainText.slice(0, 2 * EXCERPT)].slice(0, EXCERPT).join(''),
  createdAt: beijingTime(createdAt),
});
