/** What a link shows in a browser. */

import type { Hono, Context as Request } from 'hono';
import { getCookie, setCookie } from 'hono/cookie';
import { html, raw } from 'hono/html';
import { documentStyleSheet } from '../../src/cloud/document/styleSheet';
import { formatFileSize } from '../../src/core/formatFileSize';
import { asText } from '../../src/core/read';
import { MINUTE } from '../../src/core/time/durations';
import { darkColors, lightColors } from '../../src/ui/theme/colors';
import { isPassword } from '../accounts/passwords';
import { inOneTurn } from '../beside/turns';
import type { Context } from '../context';
import { OBJECTS_PATH } from '../objects/objects';
import { serveObject } from '../objects/serve';
import { page } from '../pages';
import { isClosed } from '../people/people';
import { formOf } from '../replies';
import { documentsOf } from './documents';
import { reaches, rightsOf } from './rights';
import { safeHtmlOf } from './safeHtml';
import { inTurn, type Share, sharesOf } from './shares';
import { type Node, treeOf } from './tree';

const HEADERS = {
  'Content-Security-Policy':
    "default-src 'none'; script-src 'self'; style-src 'self' 'unsafe-inline'; img-src 'self' https: data:; connect-src 'self'; form-action 'self'; base-uri 'none'",
  'Cache-Control': 'no-store',
  // The address is the secret.
  'Referrer-Policy': 'same-origin',
};

const PASS = 'share-pass';
/** So many passwords are tried for one link within a minute. */
const MOST_TRIES = 5;

export function addSharePage(site: Hono, context: Context): void {
  const { accounts, now } = context;
  const tree = treeOf(context);
  const rights = rightsOf(context);
  const tries = new Map<string, number[]>();

  /** With its node, or its space. Nothing once it has expired, or its maker may not share any more. */
  function find(request: Request) {
    const share = sharesOf(context).get(request.req.param('token') ?? '');
    if (!share || (share.expiresAt ?? Number.POSITIVE_INFINITY) <= now()) return undefined;
    if (isClosed(accounts.byId(share.userId))) return undefined;
    const root = tree.nodes.get(share.nodeId ?? '');
    const space = tree.spaces.get(root?.spaceId ?? share.spaceId ?? '');
    const isValid = reaches(rights.levelIn(share, space, root), 'EDIT');
    return space && isValid && !(root && tree.isDeleted(root)) ? { share, space, root } : undefined;
  }

  /** What its maker may not share by itself doesn't get out with the folder around it either. */
  const isShared = (share: Share, node: Node) =>
    !tree.isDeleted(node) &&
    reaches(rights.levelOf(share, node), 'EDIT') &&
    (node.spaceId === share.spaceId || tree.lineOf(node).some(({ id }) => id === share.nodeId));

  // Anybody may come, any number of times.
  site.use('/share/*', (_, next) => inOneTurn(next));

  site.get('/share/:token', async request => {
    const found = find(request);
    if (!found) return gone(request);
    const { share, space, root } = found;
    if (share.passwordHash && getCookie(request, PASS) !== share.pass) return askPassword(request);

    const asked = request.req.query('node');
    const node = asked ? tree.nodes.get(asked) : root;
    if (asked && !(node && isShared(share, node))) return gone(request);
    if (node?.file && request.req.query('download')) return download(node.name, node.file.url);
    const content = await contentOf(share, space.id, node);
    return answer(request, node?.name ?? tree.titleOf(space), content);
  });

  site.post('/share/:token', async request => {
    const share = find(request)?.share;
    if (!share?.passwordHash) return gone(request);
    const lately = (tries.get(share.id) ?? []).filter(time => time > now() - MINUTE);
    if (lately.length >= MOST_TRIES) return askPassword(request, '尝试次数过多，请稍后再试');
    tries.set(share.id, [...lately, now()]);
    const password = asText((await formOf(request, { bytes: 4096 })).password)?.trim() ?? '';
    const { passwordHash } = share;
    const isRight = await inTurn(() => isPassword(password, passwordHash));
    if (!isRight) return askPassword(request, '密码错误');
    // Many may come with the right one.
    tries.set(share.id, tries.get(share.id)?.slice(0, -1) ?? []);
    setCookie(request, PASS, share.pass, {
      path: request.req.path,
      httpOnly: true,
      sameSite: 'Lax',
    });
    return request.redirect(request.req.url, 303);
  });

  async function contentOf(share: Share, spaceId: string, node: Node | undefined) {
    if (node?.nodeType === 'DOCUMENT') {
      const text = await safeHtmlOf(context, documentsOf(context).textOf(node));
      return html`<style>${raw(DOCUMENT_STYLE)}</style>
        <article class="card">${raw(text || '<p>暂无内容</p>')}</article>`;
    }
    if (node?.file) {
      const address = `?node=${node.id}&download=1`;
      const isPicture = /^image\/(png|jpeg|gif|webp)$/.test(node.file.mimeType);
      return html`<p class="note">${formatFileSize(node.file.size)}</p>
        ${isPicture && html`<img src="${address}" alt="" style="max-width: 100%" />`}
        <nav class="card rows"><a href="${address}">下载文件</a></nav>`;
    }
    const children = tree
      .childrenOf({ spaceId, parentId: node?.id ?? null })
      .filter(child => isShared(share, child));
    if (children.length === 0) return html`<p class="card">暂无文件</p>`;
    return html`<nav class="card rows">
      ${children.map(
        ({ id, name, nodeType }) =>
          html`<a href="?node=${id}">${name}<span class="state">${TYPE_NAMES[nodeType]}</span></a>`,
      )}
    </nav>`;
  }

  /** Through the link, since the store's own address would outlast it. */
  async function download(name: string, url: string): Promise<Response> {
    const key = new URL(url).pathname.slice(OBJECTS_PATH.length);
    const reply = await serveObject(context, key, { range: undefined, process: undefined });
    reply.headers.set(
      'Content-Disposition',
      `attachment; filename*=UTF-8''${encodeURIComponent(name)}`,
    );
    reply.headers.set('Content-Security-Policy', 'sandbox');
    reply.headers.set('Cache-Control', 'no-store');
    return reply;
  }
}

const TYPE_NAMES = { FOLDER: '文件夹', DOCUMENT: '云文档', FILE: '文件' };

/** Nested, so that it reaches nothing outside of the document. */
const DOCUMENT_STYLE = `article { color: var(--text); ${documentStyleSheet(lightColors)} }
  @media (prefers-color-scheme: dark) { article { ${documentStyleSheet(darkColors)} } }`;

async function answer(request: Request, title: string, content: unknown, status: 200 | 404 = 200) {
  return request.html(page(title, await html`<h1>${title}</h1>${content}`), status, HEADERS);
}

const gone = (request: Request) =>
  answer(request, '链接已失效', html`<p class="card">分享已过期，或内容已被删除。</p>`, 404);

const askPassword = (request: Request, mistake?: string) =>
  answer(
    request,
    '请输入访问密码',
    html`<form class="card" method="post">
      <label>访问密码<input type="password" name="password" required autofocus /></label>
      ${mistake && html`<p role="alert">${mistake}</p>`}
      <button type="submit">查看</button>
    </form>`,
  );
