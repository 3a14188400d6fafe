import { type MarkdownNode, readMarkdown } from './markdownTree';

const all = (nodes: MarkdownNode[]): MarkdownNode[] =>
  nodes.flatMap(node => [node, ...all(node.children)]);

test.each([
  ['a short list', '- 字\r\n'.repeat(100), false],
  ['a long list', '- 字\n'.repeat(100_000), true],
  ['one line of emphases', '*字* '.repeat(5000), true],
  ['lists and quotes in one another', `${'- > '.repeat(20)}字`, true],
  ['a table', `|a|b|\n|-|-|\n${'|字|字|\n'.repeat(3000)}`, true],
])('%s is bounded and loses no word', (_, body, isCut) => {
  const { nodes, rest } = readMarkdown(`# 标题\n\n${body}`);
  const texts = all(nodes).flatMap(({ token }) => (token.type === 'text' ? token.content : []));
  const count = (text: string) => text.split('字').length;

  expect(texts[0]).toBe('标题');
  expect(all(nodes).length).toBeLessThan(3000);
  expect(rest !== '').toBe(isCut);
  expect(count(texts.join('') + rest)).toBe(count(body));
});

test.each([
  ['**注意：**请看', '注意：'],
  ['**时间:**9:00，**地点：**A座', '时间:'],
  ['请看**“附件”**里的', '“附件”'],
  ['打开**"设置"**和**"通知"**', '"设置"'],
  ['涨了**20%**以上', '20%'],
  ['已~~“作废”~~更新', '“作废”'],
  ['张**，李**', undefined],
  ['张**（女）和李**（男）', undefined],
  ['面积*（单价+税）*数量', undefined],
  ['长*宽*高为600*400*300', undefined],
  ['138****1234和139****5678', undefined],
  ['t***2和j***8', undefined],
])('%s emphasises %s', (source, emphasised) => {
  const nodes = all(readMarkdown(source).nodes);
  const emphasis = nodes.find(({ token }) => /^(strong|em|s)_/.test(token.type));
  expect(emphasis?.children[0]?.token.content).toBe(emphasised);
});

test("a table's cell has several lines, and code keeps its tags", () => {
  const { nodes } = readMarkdown('|价格|\n|-|\n|含税<br>每月<BR/>`<br>`|');
  const cell = all(nodes).findLast(({ token }) => token.type === 'inline');
  expect(cell?.children.map(({ token }) => token.content || token.type)).toEqual([
    '含税',
    'hardbreak',
    '每月',
    'hardbreak',
    '<br>',
  ]);
});
