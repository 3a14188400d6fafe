/** The computer's own page. It has the app's origin, so what people wrote goes in as text only. */
import { html } from 'hono/html';
import { page } from '../pages';
import type { Exchange } from './agent';

const RECONNECT = html`<div class="card rows"><a href="quibex-agent://reconnect">重新连接</a></div>`;

export const agentPage = (history: readonly Exchange[]) =>
  page(
    'AI智能体',
    String(html`
    <h1>演示电脑</h1>
    <p class="note">本地服务没有接入大模型，这个智能体按脚本回答。在聊天、任务、联系人或云文档页面单击、双击或长按悬浮球试试。</p>
    <h3 class="section">最近的分析</h3>
    ${history.length > 0 ? history.map(entry) : html`<div class="card"><p>还没有分析过任何页面。</p></div>`}
    ${RECONNECT}`),
  );

export const expiredPage = () =>
  page(
    'AI智能体',
    String(html`<h1>连接已失效</h1><p class="note">每张票据只能使用一次。</p>${RECONNECT}`),
  );

const entry = ({ subject, question, outcome }: Exchange) =>
  html`<div class="card"><h3>${subject}</h3>${question && html`<p>${question}</p>`}<p class="note">${outcome}</p></div>`;
