import { fireEvent, render, screen } from '@testing-library/react-native';
import { Image } from 'react-native';
import { AppText } from './AppText';
import { HtmlContent } from './HtmlContent';
import { portionsOf, startOf } from './portions';

test.each([
  ['lines', '一行字\n'.repeat(5000)],
  ['one word of nothing but accents', `a${'\u0301\u0316'.repeat(20_000)}`],
  ['characters of two halves', '😀'.repeat(9000)],
  ['emoji', '\u200b[EMOJI:1f600]\u200b'.repeat(2000)],
])('%s come in small portions that lose and break nothing', (_, text) => {
  const portions = portionsOf(text);
  expect(portions.join('') === text).toBe(true);
  expect(Math.max(...portions.map(({ length }) => length))).toBeLessThanOrEqual(4000);
  const isBroken = /^[\udc00-\udfff]|^[^[]*\]\u200b|\[[^\]]*$/;
  expect([...portions, startOf(text)].filter(portion => isBroken.test(portion))).toEqual([]);
});

test('a long text shows its start, and more of it on demand', async () => {
  const text = `${'开'.repeat(4000)}${'中'.repeat(4000)}${'末'.repeat(10)}`;
  await render(<AppText>{text}</AppText>);
  expect(screen.queryByText(/中/)).toBeNull();
  await fireEvent.press(screen.getByText('展开更多'));
  await fireEvent.press(screen.getByText('展开更多'));
  expect(screen.getByText(/开[\s\S]*中[\s\S]*末/)).toBeOnTheScreen();
  expect(screen.queryByText('展开更多')).toBeNull();
});

test('an article shows its pictures, and each cell of a table by itself', async () => {
  jest.spyOn(Image, 'getSize').mockImplementation((_, tell) => tell?.(640, 320));
  const table = '<table><tbody><tr><td>推送</td><td>设备标识</td></tr></tbody></table>';
  const picture = '<img src="https://example.com/1.png" alt="第一步">';
  const link = `<p>点这里：<b><a href="https://example.com">${picture}手册</a></b></p>`;
  const onLink = jest.fn();
  await render(<HtmlContent html={`${table}${link}<h2>${picture}</h2>`} onLink={onLink} />);
  for (const text of ['推送', '设备标识', '点这里：'])
    expect(screen.getByText(text)).toBeOnTheScreen();
  expect(screen.getAllByLabelText('第一步')).toHaveLength(2);
  await fireEvent.press(screen.getByRole('link', { name: '手册' }));
  expect(onLink).toHaveBeenCalledWith('https://example.com');
});

test('merged cells keep those beside and below them in their columns', async () => {
  const top =
    '<tr><th rowspan="2">类型</th><th colspan="2">信息</th><th rowspan="2">目的</th></tr>';
  const table = `<table>${top}<tr><td>名称</td><td>字段</td></tr></table>`;
  await render(<HtmlContent html={table} />);
  const cell = screen.getByText('字段').parent;
  expect(cell?.parent?.children.map(child => child === cell)).toEqual([false, false, true, false]);
});

test('paragraphs stand apart whatever holds them, and stay links', async () => {
  const onLink = jest.fn();
  const page =
    '<header>隐私</header><main><p>甲</p><p>乙</p></main><a href="tel:1"><div> <p>丙</p> </div></a>丁';
  await render(<HtmlContent html={page} onLink={onLink} />);
  for (const text of ['隐私', '甲', '乙', '丁']) expect(screen.getByText(text)).toBeOnTheScreen();
  await fireEvent.press(screen.getByRole('link'));
  expect(onLink).toHaveBeenCalledWith('tel:1');
});

test('a numbered list that goes on after something else keeps counting', async () => {
  const list = '<ol start="3"><li>甲</li><ol><li>其一</li></ol><li>乙</li></ol>';
  await render(<HtmlContent html={list} />);
  expect(screen.getAllByText(/^\d\.$/).map(it => it.children.join(''))).toEqual(['3.', '1.', '4.']);
});
