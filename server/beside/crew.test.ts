import { join } from 'node:path';
import { createCrew } from './crew';

const work = createCrew<typeof import('./testWork')>(join(__dirname, 'testWork.ts'), 4000);

test('what takes too much ends alone, and what breaks says so', async () => {
  const [endless, ...others] = await Promise.allSettled([
    work('runFor', Number.POSITIVE_INFINITY),
    work('unpack', 4 * 1024 ** 3),
    work('runFor', 10),
    work('fail', '坏了'),
  ]);
  expect([endless, ...others]).toMatchObject([
    { reason: { message: '文件过大，无法预览' } },
    { reason: { message: '文件过大，无法预览' } },
    { value: 10 },
    { reason: { message: 'Error: 坏了' } },
  ]);
});
