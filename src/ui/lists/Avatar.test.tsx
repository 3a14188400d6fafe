import { fireEvent, render, screen } from '@testing-library/react-native';
import { Avatar } from './Avatar';
import { gridLayout, pictureList, tileColor } from './avatarRules';

test('a name has the same colour everywhere', () => {
  expect(['A', 'abc', '测试', 'abcdefg'].map(tileColor)).toEqual([
    '#1E86E8',
    '#339CFF',
    '#B96A05',
    '#1E86E8',
  ]);
});

test('only a group has several pictures', () => {
  const uri = ' a.png, ,b.png,';
  expect(pictureList(uri, true)).toEqual(['a.png', 'b.png']);
  expect(pictureList(uri, false)).toEqual([uri]);
  expect(pictureList('', true)).toEqual([]);
});

test.each([
  [2, 40, [2], 19],
  [3, 44, [2, 1], 21],
  [5, 60, [3, 2], 19],
  [7, 40, [3, 3, 1], 12],
  [12, 44, [3, 3, 3], 13],
])('%i members at size %i', (count, size, rowLengths, cell) => {
  const layout = gridLayout(Array(count).fill('a.png'), size);
  expect(layout.rows.map(row => row.length)).toEqual(rowLengths);
  expect(layout.cell).toBe(cell);
});

test('a broken picture gives way to the initial; a new one gets its own try', async () => {
  const initial = () => screen.queryByText('A', { includeHiddenElements: true });
  const uris = () =>
    screen.container
      .queryAll(element => element.type === 'Image')
      .map(element => element.props.source.uri);

  await render(<Avatar name="anna" source={{ uri: 'old.png' }} />);
  expect([uris(), initial()]).toEqual([['old.png'], null]);
  for (const picture of screen.container.queryAll(element => element.type === 'Image')) {
    await fireEvent(picture, 'error');
  }
  expect(uris()).toEqual([]);
  expect(initial()).toBeTruthy();

  await screen.rerender(<Avatar name="anna" source={{ uri: 'new.png' }} />);
  expect([uris(), initial()]).toEqual([['new.png'], null]);
});

test.each([
  ['🇨🇳张伟', '🇨🇳'],
  ['🌸小花', '🌸'],
])('the tile of %s shows %s', async (name, initial) => {
  await render(<Avatar name={name} />);
  expect(screen.getByText(initial, { includeHiddenElements: true })).toBeTruthy();
});
