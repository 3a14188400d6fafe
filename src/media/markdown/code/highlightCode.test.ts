import { growth } from '../../../../test/growth';
import { highlightCode } from './highlightCode';
import { codeTokenStyle } from './tokens';

test('code keeps every character, and text behind an inner span has the outer colour again', () => {
  const code = `class A {} // <b>&lt;\nf(\`x\${1}'y"\`)`;
  const tokens = highlightCode(code, ' js title=a');
  const colourOf = (text: string) =>
    codeTokenStyle(tokens.find(token => token.text === text)?.className, 'light')?.color;
  expect(tokens.map(({ text }) => text).join('')).toBe(code);
  expect(['class', 'A', '1', '\'y"`'].map(colourOf)).toEqual([
    '#a626a4',
    '#c18401',
    '#986801',
    '#50a14f',
  ]);
});

test.each(['', 'klingon', 'constructor'])('the language "%s" leaves it plain', info => {
  expect(highlightCode('if (a < b)', info)).toEqual([{ text: 'if (a < b)' }]);
});

test('C# without a function is coloured in the time that its length takes', () => {
  expect(growth('a<b> ', 4000, code => highlightCode(code, 'cs'))).toBeLessThan(1.5);
});
