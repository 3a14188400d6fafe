/** The seeded documents, each as the list of its blocks. */
type Piece = string | object;

const text = (words: string, ...marks: object[]) => ({
  type: 'text',
  text: words,
  ...(marks.length > 0 && { marks }),
});
const bold = (words: string) => text(words, { type: 'bold' });
const p = (...pieces: Piece[]) => ({
  type: 'paragraph',
  content: pieces.map(piece => (typeof piece === 'string' ? text(piece) : piece)),
});
const heading = (words: string) => ({ ...p(words), type: 'heading', attrs: { level: 2 } });
const block = (type: string, ...content: object[]) => ({ type, content });
const list = (type: string, ...items: string[]) =>
  block(type, ...items.map(item => block('listItem', p(item))));
const task = (words: string, checked = false) => ({
  ...block('taskItem', p(words)),
  attrs: { checked },
});
const table = (...rows: string[][]) =>
  block(
    'table',
    ...rows.map((cells, row) =>
      block('tableRow', ...cells.map(cell => block(row ? 'tableCell' : 'tableHeader', p(cell)))),
    ),
  );

export const PLAN = '首页改版方案';

export const PLAN_OUTLINE = [
  heading('目标'),
  p('让新用户在', bold('三步之内'), '找到常用功能，同时缩短首页的打开时间。'),
  list('bulletList', '常用入口提到首屏', '消息和待办合并展示', '支持深色模式'),
];

export const planWith = (picture: string) => [
  ...PLAN_OUTLINE,
  heading('排期'),
  table(
    ['阶段', '负责人', '完成时间'],
    ['视觉设计', '王芳', '第 1 周'],
    ['开发联调', '刘洋', '第 3 周'],
    ['回归测试', '李娜', '第 4 周'],
  ),
  heading('设计稿'),
  { type: 'image', attrs: { src: picture, alt: '首页设计稿' } },
  block('blockquote', p('先灰度一成用户，数据稳定后再全量。')),
];

export const MINUTES = [
  p(bold('参会：'), '张伟、李娜、王芳、刘洋'),
  heading('结论'),
  list('orderedList', '首页改版按原计划推进。', '搜索变慢的问题已经定位，随下个版本修复。'),
  heading('待办'),
  block('taskList', task('王芳：补齐深色模式的切图', true), task('刘洋：给出接口联调的时间')),
];

export const HANDBOOK = [
  p('欢迎加入澄语科技！这份指南帮你度过第一周。'),
  heading('第一天'),
  list(
    'orderedList',
    '到前台领取工牌和电脑',
    '在通讯录里找到你的导师',
    '加入部门群，和大家打个招呼',
  ),
  heading('遇到问题'),
  table(['事项', '找谁'], ['账号与设备', '刘洋'], ['考勤与报销', '陈静']),
];

/** With a block that only the desktop client can edit. */
export const RELEASE_RULES = [
  block('callout', p('周五下午和节假日前一天不发布。')),
  heading('发布步骤'),
  list('orderedList', '回归测试全部通过', '灰度并观察一小时', '全量发布，在群里通知'),
  block('codeBlock', text('git tag v2.4.0\ngit push origin v2.4.0')),
];

export const NOTES = [
  block('taskList', task('评审首页改版方案', true), task('准备季度汇报'), task('和新同事一对一')),
];

export const FORMER_NOTES = [
  block('taskList', task('写首页改版的初稿', true), task('确认下个版本的范围', true)),
];
