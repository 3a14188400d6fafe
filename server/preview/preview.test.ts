import { readFileSync } from 'node:fs';
import { buildKKFileViewUrl } from '../../src/media/filePreview/openPreview';
import { objectsOf } from '../objects/objects';
import { type Service, startService } from '../service';

let service: Service;
beforeAll(async () => {
  service = await startService();
});
afterAll(() => service.stop());

const previewOf = (address: string) =>
  fetch(`${service.settings.previewUrl}${new URL(buildKKFileViewUrl(address)).search}`);
const document = (name: string) => readFileSync(`test/documents/${name}`);

test.each([
  ['a.docx', document('minutes.docx'), '会议纪要 &lt;script'],
  // With a chart on a sheet of its own, and a phone number that is to show as a date.
  ['a.xlsx', document('budget.xlsx'), '<td>差旅</td><td>1280</td>'],
  ['a.html', Buffer.from('<script>alert(1)</script>'), '&lt;script&gt;'],
  ['gbk.txt', Buffer.from([0xc4, 0xe3, 0xba, 0xc3]), '你好'],
  ['broken.docx', Buffer.from('no archive'), '文件已损坏'],
  ['a.zip', Buffer.from('PK'), '下载文件'],
])('%s shows, and nothing of it can run', async (name, bytes, shown) => {
  const reply = await previewOf(objectsOf(service.context).put(bytes, name));
  const page = await reply.text();
  expect(page).toContain(shown);
  expect(page).not.toMatch(/<script|javascript:/);
  expect(reply.headers.get('Content-Security-Policy')).toMatch(/^default-src 'none'(?!.*script)/);
});

test('only what was uploaded is shown', async () => {
  const { httpUrl } = service;
  for (const address of [
    `${httpUrl}/settings.json`,
    `${httpUrl}/objects/..%2f..%2fpackage.json`,
    'file:///etc/hosts',
    '',
  ]) {
    expect((await previewOf(address)).status).toBe(404);
  }
});
