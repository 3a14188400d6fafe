import { once } from 'node:events';
import { createServer, type Socket } from 'node:net';
import { answer, button, shown } from './support/controls';
import { expect, PEOPLE, signIn, test, untilKeptWhole, write } from './support/fixtures';

test('once idle, the app and its screens open while the service takes requests and answers none', async ({
  phone,
  service,
}) => {
  await signIn(phone, '张伟');
  await expect(phone.getByRole('button', { name: '李娜会话' })).toBeVisible();
  const files = await untilKeptWhole(phone, service);
  const scriptsRun = await phone.evaluate(() => document.scripts.length);
  expect(scriptsRun).toBeLessThan(files.filter(file => file.endsWith('.js')).length);

  await service.stop();
  const sockets: Socket[] = [];
  const silent = createServer(socket => sockets.push(socket.on('error', () => {})));
  await once(silent.listen(Number(new URL(service.httpUrl).port), '127.0.0.1'), 'listening');
  try {
    await phone.reload();
    await expect(phone.getByRole('button', { name: '李娜会话' })).toBeVisible();
    await phone.getByRole('tab', { name: '我的' }).click();
    await phone.getByText('设置', { exact: true }).click();
    await phone.getByText('青少年模式').click();
    await expect(phone.getByRole('button', { name: '开启青少年模式' })).toBeVisible();
  } finally {
    for (const socket of sockets) socket.destroy();
    silent.close();
  }
});

test('a browser that deletes all messages beneath the open app does not silence it', async ({
  phoneOf,
  service,
}) => {
  const phone = await phoneOf('张伟');
  await expect(button(phone, '李娜会话')).toBeVisible();
  const devTools = await phone.context().newCDPSession(phone);
  const { origin } = new URL(phone.url());
  await devTools.send('Storage.clearDataForOrigin', { origin, storageTypes: 'file_systems' });

  const { accounts, im } = service.context;
  const idOf = (person: keyof typeof PEOPLE) => accounts.byPhone(PEOPLE[person])?.id ?? '';
  im.post({ from: idOf('李娜'), to: { friendId: idOf('张伟') }, content: '还在吗？' });
  await expect(shown(phone, '还在吗？')).toBeVisible();
});

test('a phone that loses the database’s worker script gets it at sign-in, or when asked', async ({
  browser,
  contextOptions,
  service,
}) => {
  const context = await browser.newContext({ ...contextOptions, serviceWorkers: 'block' });
  const phone = await context.newPage();
  const worker = /\/worker-\w+\.js$/;
  await context.route(worker, route => route.abort());
  const gaveUp = phone.waitForEvent('console', line => line.text().includes('failed: database'));
  await phone.goto(service.httpUrl);
  await phone.getByRole('button', { name: '同意并继续' }).click();
  await gaveUp;

  await context.unroute(worker);
  await signIn(phone, '张伟');
  await expect(button(phone, '李娜会话')).toBeVisible();

  await context.route(worker, route => route.abort());
  await phone.reload();
  await expect(phone.getByText('无法打开聊天记录')).toBeVisible();
  await context.unroute(worker);
  await button(phone, '重试').click();
  await expect(button(phone, '李娜会话')).toBeVisible();
  await context.close();
});

/** Runs in the database's worker: its files grow once more, then no longer. */
const FILL = `
  room = 1;
  const { write } = FileSystemSyncAccessHandle.prototype;
  FileSystemSyncAccessHandle.prototype.write = function (data, options) {
    const isGrowing = options.at + data.byteLength > this.getSize();
    if (isGrowing && room-- <= 0) throw new DOMException('', 'QuotaExceededError');
    return write.call(this, data, options);
  };
`;

test('a browser that had no room for a while says so, and stores messages again', async ({
  phoneOf,
}) => {
  const [phone, zhang] = await Promise.all([phoneOf('李娜'), phoneOf('张伟')]);
  await button(phone, '张伟会话').click();
  await button(zhang, '李娜会话').click();
  const [database] = phone.workers();
  await database?.evaluate(FILL);
  await phone.evaluate(() => {
    FileSystemWritableFileStream.prototype.write = async () => {
      throw new DOMException('', 'QuotaExceededError');
    };
  });
  await write(zhang, '放不下'.repeat(3000));
  await expect(phone.getByRole('alertdialog', { name: '无法接收新消息' })).toBeVisible();
  await answer(phone, '确定');
  await write(phone, '写不下'.repeat(3000));
  await expect(button(phone, '发送失败，重新发送')).toBeVisible();

  await database?.evaluate('room = Infinity');
  await write(zhang, '现在呢');
  await button(phone, '返回').click();
  await expect(button(phone, '张伟会话')).toContainText('现在呢');
});
