/** Agreements and help pages. */

import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Hono } from 'hono';
import { asText } from '../../src/core/read';
import { pageOf } from '../records/paging';
import { bodyOf, Refusal, success } from '../replies';

interface Article {
  id: number;
  title: string;
  /** The text, as HTML in the folder beside this file. */
  file: string;
}

/** The app asks for these two by number. */
const AGREEMENTS: Article[] = [
  { id: 1, title: '隐私政策', file: 'privacy-policy' },
  { id: 6, title: '用户协议', file: 'service-agreement' },
];

const HELP: Article[] = [
  { id: 101, title: '收不到验证码怎么办', file: 'help-sign-in' },
  { id: 102, title: '如何修改或找回密码', file: 'help-password' },
  { id: 103, title: '如何添加好友', file: 'help-add-friend' },
  { id: 104, title: '如何撤回消息', file: 'help-recall' },
  { id: 105, title: '收不到新消息提醒怎么办', file: 'help-notifications' },
  { id: 106, title: '换手机时如何迁移聊天记录', file: 'help-migration' },
  { id: 107, title: '如何切换企业', file: 'help-company' },
  { id: 108, title: '如何注销账号', file: 'help-close-account' },
];

export function addArticleRoutes(api: Hono): void {
  api.get('/article/getArticle', async request => {
    const id = Number(request.req.query('id'));
    const article = [...AGREEMENTS, ...HELP].find(known => known.id === id);
    if (!article) throw new Refusal('000301', '文章不存在');
    const content = await readFile(join(__dirname, 'articles', `${article.file}.html`), 'utf8');
    return success({ id: article.id, title: article.title, content });
  });

  api.post('/article/getArticlePageByCatalog', async request => {
    const { search, title: part, ...page } = await bodyOf(request);
    const found = (search === 'HELP' ? HELP : []).filter(article =>
      article.title.includes(asText(part)?.trim() ?? ''),
    );
    return success(
      pageOf(
        found.map(({ id, title }) => ({ id, title })),
        page,
      ),
    );
  });
}
