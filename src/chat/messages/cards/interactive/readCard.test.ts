import { readCard } from './readCard';
import { localizedText, parseBox } from './readValues';

const elementsOf = (...elements: unknown[]) =>
  readCard(JSON.stringify({ body: { elements } }))?.body.elements;

test.each(['no json', '[]', 'null', '5'])('%s is no card', content => {
  expect(readCard(content)).toBeNull();
});

test.each([
  [{ content: '标题', i18n: { en: 'Title' } }, ['en'], '标题'],
  [{ content: '', i18n: { zh: '标题', en: 'Title' } }, ['de', 'en'], 'Title'],
  [{ i18n_content: { zh: '标题', en: 'Title' } }, ['constructor'], '标题'],
  [{ zh: '标题' }, [], '标题'],
  [{ tag: 'plain_text', content: '' }, [], ''],
  [{ text: { text: { value: 0 } } }, [], '0'],
])('the title %j in the languages %j reads "%s"', (value, locales, text) => {
  expect(localizedText(value, locales)).toBe(text);
});

test.each([
  ['8', [8, 8, 8, 8]],
  ['1 2 3', [1, 2, 3, 2]],
  [' 8', [0, 8, 0, 8]],
  ['12px', undefined],
  ['1 2 3 4 100', undefined],
])('the distances "%s"', (text, box) => {
  expect(parseBox(text)).toEqual(box);
});

const opens = [{ type: 'open_url', default_url: 'https://b.cn' }];

test.each([
  [
    { tag: 'button', behaviors: opens },
    { label: '打开', link: 'https://b.cn' },
  ],
  [{ tag: 'button', url: '', behaviors: opens }, { link: undefined }],
  [
    { tag: 'button', url: 'javascript:alert(1)', action: { a: 1 } },
    { link: undefined, value: { a: 1 } },
  ],
  [{ tag: 'button', action: { confirm: {} } }, { question: { title: '请确认操作', message: '' } }],
  [{ tag: 'overflow' }, { options: [{ text: '更多操作', value: '更多操作' }] }],
  [
    { tag: 'select_static', options: [{ key: 0 }, { text: '二', value: [2] }] },
    {
      options: [
        { text: '0', value: 0 },
        { text: '二', value: [2] },
      ],
    },
  ],
  [{ tag: 'column_set', columns: [], elements: [{ tag: 'hr' }] }, { elements: [] }],
  [{ tag: 'form', header: { color: 'grey', title: { content: '更多' } } }, { title: '更多' }],
  [{ tag: 'icon', name: 'info' }, { text: 'info' }],
  [{ tag: 'person_list' }, { people: [{ name: '用户' }] }],
  [
    { tag: 'img', img_url: 'file:///etc/passwd', src: 'data:image/png;' },
    { address: 'data:image/png;' },
  ],
  [
    {
      tag: 'table',
      columns: [{ name: 'a', display_name: { content: '甲' } }],
      rows: [{ a: 1 }, ['x', {}], 5],
    },
    { head: ['甲'], rows: [['1'], ['x', ''], []] },
  ],
  [
    { tag: 'chart', data: { series: [{ data: [150, { x: '乙', y: -5 }] }, '40'] } },
    {
      title: '图表',
      bars: [{ label: '1', percent: 100 }, { label: '乙', percent: 0 }, { percent: 40 }],
    },
  ],
  [{ tag: 'video' }, { text: '暂不支持的卡片组件：video' }],
  [[], { text: '暂不支持的卡片组件：unknown' }],
])('%j', (element, read) => {
  expect(elementsOf(null, element)).toMatchObject([read]);
});

test('news without a title don’t count among the eight', () => {
  const titles = ['', ...'123456789'];
  const elements = titles.map(title => ({ tag: 'news_item', title }));
  expect(elementsOf({ tag: 'news', elements })).toMatchObject([
    { articles: titles.slice(1, 9).map(title => ({ title })) },
  ]);
});

test('a long number in a value keeps its digits', () => {
  const card = readCard('{"body":{"elements":[{"tag":"button","value":1234567890123456789}]}}');
  expect(card?.body.elements).toMatchObject([{ value: '1234567890123456789' }]);
});

test.each([
  ['deep', '{"tag":"form","elements":['.repeat(20_000) + ']}'.repeat(20_000)],
  ['deep in a text', `{"tag":"note","text":${'{"text":'.repeat(20_000)}1${'}'.repeat(20_001)}`],
  ['long', Array(20_000).fill('{"tag":"table","rows":[[1,2,3],[4]]}').join()],
])('a card that is too %s is cut to what can be drawn', (_, elements) => {
  const card = readCard(`{"body":{"elements":[${elements}]}}`);
  expect(card?.body.elements).not.toEqual([]);
  expect(JSON.stringify(card).length).toBeLessThan(30_000);
});

test.each([
  ['form', 10],
  // Each is laid out several times, and so is what stands in it.
  ['action', 4],
])('of boxes with the tag "%s" %i are drawn in one another', (tag, count) => {
  const boxes = `{"tag":"${tag}","elements":[`.repeat(30) + ']}'.repeat(30);
  const card = readCard(`{"body":{"elements":[${boxes}]}}`);
  expect(JSON.stringify(card).split(`"${tag}"`).length - 1).toBe(count);
});
