import { brokenLimitOf } from './limits';

test.each([
  [[200, 200, 100], undefined],
  [Array(11).fill(0), '一次最多上传10个文件'],
  [[600], '单次上传总大小不能超过500MB'],
  [[1, 210], '单个文件不能超过200MB'],
])('files of %j MB: %s', (sizes: number[], broken) => {
  expect(brokenLimitOf(sizes.map(size => ({ size: size * 1024 * 1024 })))).toBe(broken);
});
