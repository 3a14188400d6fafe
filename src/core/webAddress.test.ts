import { extractUrlFragments } from './webAddress';

test.each([
  ['', []],
  ['见 https://a.cn/x 谢谢', ['见 ', 'https://a.cn/x', ' 谢谢']],
  ['HTTP://A.CN\u3000b', ['HTTP://A.CN', '\u3000b']],
  ['https://a.cn\u0085b', ['https://a.cn', '\u0085b']],
  ['<https://a.cn/(b)>', ['<', 'https://a.cn/(b)', '>']],
  ['见 https://a.cn/x，谢谢', ['见 ', 'https://a.cn/x', '，谢谢']],
  ['https://a.cn/x谢谢.再见', ['https://a.cn/x', '谢谢.再见']],
  ['https://a.cn/x这个...别忘了', ['https://a.cn/x', '这个...别忘了']],
  ['https://a.cn/item/北京/12，谢谢', ['https://a.cn/item/北京/12', '，谢谢']],
  ['https://中文.cn/a?q=天气', ['https://中文.cn/a?q=天气']],
  ['https://a.cn/2024年报告.pdf', ['https://a.cn/2024年报告.pdf']],
  ['https://a.cn/2024年/?page=2', ['https://a.cn/2024年/?page=2']],
  ['https://a.cn/1984年_(小说)', ['https://a.cn/1984年_(小说)']],
  ['https://a.cn/红楼梦_(1987年版)', ['https://a.cn/红楼梦_(1987年版)']],
  ['https://a.cn/2024年#/a', ['https://a.cn/2024年#/a']],
  ['https://a.cn/s?城市=北京&日期=今天#历史', ['https://a.cn/s?城市=北京&日期=今天#历史']],
  ['https://a.cn/北京_(消歧义)', ['https://a.cn/北京_(消歧义)']],
  ['https://a.cn/x(点这里)', ['https://a.cn/x', '(点这里)']],
  ['（https://a.cn/x）', ['（', 'https://a.cn/x', '）']],
  ['(https://a.cn/x_(y)). b', ['(', 'https://a.cn/x_(y)', '). b']],
  ['https://a.cn/x?b=1, c', ['https://a.cn/x?b=1', ', c']],
  ['https:// a', ['https:// a']],
])('%j has its addresses in pieces of their own', (text, pieces) => {
  const fragments = extractUrlFragments(text);
  expect(fragments.map(piece => piece.text)).toEqual(pieces);
  expect(fragments.filter(piece => piece.isUrl)).toEqual(
    fragments.filter(piece => /^https?:\/\/\S/i.test(piece.text)),
  );
});
