import { type Service, startService } from '../service';

let service: Service;
beforeEach(async () => {
  service = await startService();
});
afterEach(() => service.stop());

test('every banner and entry of the workbench has its picture and leads somewhere', async () => {
  const person = { phone: '13800000001', password: 'demo1234' };
  const body = JSON.stringify(person);
  const signIn = await fetch(`${service.httpUrl}/api/auth/login`, { method: 'POST', body });
  const { accessToken } = (await signIn.json()).value;
  const headers = { Authorization: `Bearer ${accessToken}` };

  for (const list of [
    'getBanner?scene=0',
    'getBanner?scene=1',
    'getNavigation?scene=0',
    'getNavigation?scene=1',
  ]) {
    const reply = await fetch(`${service.httpUrl}/api/home/${list}`, { headers });
    const { value } = await reply.json();
    expect(value).not.toHaveLength(0);
    for (const { image, url } of value) {
      // A phone decodes no SVG.
      expect((await (await fetch(image)).text()).slice(1, 4)).toBe('PNG');
      if (url.startsWith('http')) expect(await fetch(url)).toMatchObject({ status: 200 });
    }
  }
});

test('feedback is kept', async () => {
  const reply = await fetch(`${service.httpUrl}/pages/feedback`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
    body: `kind=功能建议&text=${encodeURIComponent('想要 <b>便签</b>')}`,
  });
  expect(await reply.text()).toContain('已收到');
  expect(service.context.database.prepare('SELECT kind, text FROM feedback').all()).toEqual([
    { kind: '功能建议', text: '想要 <b>便签</b>' },
  ]);
});

test('agreements are open to everybody, help pages are found by title', async () => {
  const page = await fetch(`${service.httpUrl}/privacy.html`);
  expect(await page.text()).toContain('我们收集的信息');

  const articles = `${service.httpUrl}/api/article`;
  const privacy = await fetch(`${articles}/getArticle?id=1`);
  expect((await privacy.json()).value).toMatchObject({
    title: '隐私政策',
    content: expect.stringContaining('我们收集的信息'),
  });

  const help = await fetch(`${articles}/getArticlePageByCatalog`, {
    method: 'POST',
    body: JSON.stringify({ pageNo: 1, pageSize: 10, search: 'HELP', title: '好友' }),
  });
  expect((await help.json()).value.data).toEqual([{ id: 103, title: '如何添加好友' }]);
});
