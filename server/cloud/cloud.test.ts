import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { request } from 'node:http';
import sharp from 'sharp';
import { parseJson } from '../../src/core/json';
import { asFields, asList, type Fields } from '../../src/core/read';
import { companiesOf } from '../accounts/companies';
import { departmentsOf } from '../enterprise/departments';
import { objectsOf } from '../objects/objects';
import { openOffice, type TestOffice } from '../testing/office';
import { toHtml } from './render';

/** 王芳 and 刘洋 are plain members of tenant 1001, 张伟 owns it. */
let office: TestOffice;
let [zhang, wang, liu] = ['', '', ''];
let clockAhead = 0;

beforeEach(async () => {
  clockAhead = 0;
  office = await openOffice({ clock: () => Date.now() + clockAhead });
  [zhang, , wang, liu] = office.ids;
});
afterEach(() => office.service.stop());

/** Resolves to the value, with `refusal` where there is none. */
async function ask(
  userId: string,
  request: string,
  body?: object,
  tenant = '1001',
): Promise<Fields> {
  const [method, path] = request.split(' ');
  const reply = await fetch(`${office.service.httpUrl}/api/cloud-doc${path}`, {
    method,
    headers: { Authorization: `Bearer ${await office.token(userId)}`, 'X-Tenant-Id': tenant },
    body: body instanceof FormData ? body : JSON.stringify(body),
  });
  const { code, message, value } = asFields(parseJson(await reply.text()));
  if (code !== '000000') return { refusal: `${code} ${message}` };
  return Array.isArray(value) ? { data: value } : asFields(value);
}

const make = async (userId: string, name: string, nodeType: string, place = {}) =>
  String((await ask(userId, 'POST /nodes/folder', { name, nodeType, ...place })).id);

const save = (userId: string, id: string, expectedRevision: number, text = '', title?: string) =>
  ask(userId, `POST /nodes/${id}/content`, {
    expectedRevision,
    title,
    contentJson: JSON.stringify({ type: 'doc', content: [{ type: 'text', text }] }),
  });

const names = async (userId: string, list: string, body = {}, tenant?: string) =>
  asList((await ask(userId, `POST /${list}`, body, tenant)).data).map(node => asFields(node).name);

const grant = (id: string, subjectId: string, permissionType: number, by = wang) =>
  ask(by, `POST /nodes/${id}/permissions`, {
    permissions: [{ subjectType: 1, subjectId, permissionType }],
  });

test('a personal document is nobody else’s, and no other tenant’s', async () => {
  const id = await make(wang, '日记', 'DOCUMENT');
  const read = async (userId: string, tenant?: string) =>
    (await ask(userId, `GET /nodes/${id}/content`, undefined, tenant)).refusal;
  expect(await read(wang)).toBeUndefined();
  expect(await read(zhang)).toMatch('不存在');
  expect(await read(wang, `-${wang}`)).toMatch('不存在');
  expect(await read(liu, `-${wang}`)).toMatch('无权访问');
  expect(await names(zhang, 'search', { keyword: '日记' })).toEqual([]);
  expect(await names(wang, 'recent', {}, `-${wang}`)).toEqual([]);
});

test('a personal space goes by the name that its owner has now', async () => {
  await ask(wang, 'POST /spaces/personal');
  office.service.context.accounts.change(wang, { nickname: '小芳' });
  expect((await ask(wang, 'GET /spaces')).data).toMatchObject([{ name: '小芳的空间' }]);
});

test('a grant on a folder holds for what is in it, and for no more than it says', async () => {
  const folder = await make(wang, '项目', 'FOLDER');
  const id = await make(wang, '计划', 'DOCUMENT', { parentId: folder });
  await grant(folder, liu, 1);
  expect(await names(liu, 'recent')).toEqual(['项目']);
  expect((await save(liu, id, 0)).refusal).toMatch('没有编辑权限');
  expect((await ask(liu, `POST /nodes/${id}/share`, { expireDays: 0 })).refusal).toBeDefined();

  await grant(folder, liu, 2);
  expect((await save(liu, id, 0)).revision).toBe(1);
  expect((await grant(id, liu, 3, liu)).refusal).toMatch('仅所有者');
  expect((await ask(liu, `POST /nodes/${id}/delete`)).refusal).toMatch('仅所有者');
  expect((await grant(folder, '42', 1)).refusal).toMatch('找不到');

  await grant(folder, zhang, 1);
  expect(await names(liu, 'recent')).toEqual([]);
});

test('a change whose sender breaks off changes nothing', async () => {
  const id = await make(wang, '计划', 'DOCUMENT');
  await grant(id, liu, 1);
  const headers = {
    Authorization: `Bearer ${await office.token(wang)}`,
    'X-Tenant-Id': '1001',
    'Content-Length': 99,
  };
  const url = `${office.service.httpUrl}/api/cloud-doc/nodes/${id}/permissions`;
  const broken = request(url, { method: 'POST', headers });
  broken.write('{"permissions":', () => broken.destroy());
  await once(broken, 'error');
  expect(await names(liu, 'recent')).toEqual(['计划']);
});

test('in a team’s space a grant to a department can take editing from everybody below it', async () => {
  const { context } = office.service;
  const department = { tenantId: 1001, name: '部门', headId: null };
  departmentsOf(context).put({ ...department, id: '1', parentId: null });
  departmentsOf(context).put({ ...department, id: '2', parentId: '1' });
  const companies = companiesOf(context);
  companies.save({ ...companies.require(liu, 1001).member, departmentId: '2' });
  const { id: spaceId } = await ask(wang, 'POST /spaces/team', { name: '团队' });
  const id = await make(wang, '制度', 'DOCUMENT', { spaceId });
  expect((await save(liu, id, 0)).revision).toBe(1);

  const permissions = [{ subjectType: 2, subjectId: '1', permissionType: 1 }];
  await ask(wang, `POST /nodes/${id}/permissions`, { permissions });
  expect((await save(liu, id, 1)).refusal).toMatch('没有编辑权限');
});

test('of two saves from one revision one is refused, and a version brings a text back', async () => {
  const id = await make(wang, '计划', 'DOCUMENT');
  await save(wang, id, 0, '初稿', '草案');
  const both = await Promise.all(['甲', '乙'].map(text => save(wang, id, 1, text, '计划')));
  expect(both.flatMap(({ refusal }) => refusal ?? [])).toEqual([expect.stringMatching('000078')]);

  const first = asFields(asList((await ask(wang, `GET /nodes/${id}/versions`)).data).at(-1));
  const restored = await ask(wang, `POST /nodes/${id}/versions/${first.id}/restore`);
  expect(restored).toMatchObject({ revision: 3, plainText: '初稿', title: '计划' });
  await make(wang, '初稿目录', 'DOCUMENT');
  expect(await names(wang, 'search', { keyword: ' 初稿 ' })).toEqual(['初稿目录', '计划']);

  const contentJson = `${'{"type":"doc","content":['.repeat(1000)}${']}'.repeat(1000)}`;
  const deep = await ask(wang, `POST /nodes/${id}/content`, { expectedRevision: 3, contentJson });
  expect(deep.refusal).toMatch('层级过深');
});

test('folders take their content along: into another space, into the bin, and for good', async () => {
  const { id: spaceId } = await ask(liu, 'POST /spaces/team', { name: '团队' });
  const target = await make(liu, '资料', 'FOLDER', { spaceId });
  const outer = await make(wang, '外', 'FOLDER');
  const inner = await make(wang, '内', 'FOLDER', { parentId: outer });
  const alone = await make(wang, '单独删的', 'DOCUMENT', { parentId: inner });
  const move = (targetParentId: string) =>
    ask(wang, `POST /nodes/${outer}/move`, { targetParentId });
  expect((await move(inner)).refusal).toMatch('不能移动到自身');
  await move(target);
  expect(await names(liu, 'search', { spaceId })).toHaveLength(4);

  await ask(wang, `POST /nodes/${alone}/delete`);
  expect((await ask(wang, `POST /nodes/${outer}/delete`)).refusal).toMatch('还有 1 项');
  await ask(wang, `POST /nodes/${outer}/delete?confirmNonEmpty=true`);
  await ask(wang, `DELETE /recycle-bin/${outer}`);
  await ask(wang, `POST /nodes/${alone}/restore`);
  expect(await names(liu, 'search', { spaceId })).toEqual(['资料', '单独删的']);
});

test('folders end at some depth, however they came there', async () => {
  const nest = async (count: number) => {
    const ids: string[] = [];
    while (ids.length < count) ids.push(await make(wang, '夹', 'FOLDER', { parentId: ids.at(-1) }));
    return ids;
  };
  const [deep, moved] = [await nest(28), await nest(4)];
  const move = (into?: string) =>
    ask(wang, `POST /nodes/${moved[0]}/move`, { targetParentId: into });
  expect((await move(deep.at(-1))).refusal).toMatch('层级过多');
  expect((await move(deep.at(-2))).refusal).toBeUndefined();
  const further = { name: '夹', parentId: moved.at(-1) };
  expect((await ask(wang, 'POST /nodes/folder', further)).refusal).toMatch('层级过多');
});

test('an upload keeps to the limits, and a name to one component', async () => {
  const { id } = await ask(wang, 'POST /spaces/personal');
  function upload(userId: string, count: number) {
    const form = new FormData();
    form.append('spaceId', String(id));
    for (let at = 0; at < count; at += 1) form.append('files', new Blob(['内容']), '甲/乙.txt');
    return ask(userId, 'POST /files/upload', form);
  }
  expect((await upload(wang, 11)).refusal).toMatch('一次最多上传10个文件');
  expect((await upload(liu, 1)).refusal).toMatch('不存在');
  await upload(wang, 1);
  expect(await names(wang, 'search')).toEqual(['甲_乙.txt']);
});

describe('a link', () => {
  async function share(terms: object) {
    const folder = await make(wang, '对外', 'FOLDER');
    const [inside, outside] = [
      await make(wang, '报价', 'DOCUMENT', { parentId: folder }),
      await make(wang, '底价', 'DOCUMENT'),
    ];
    const { token } = await ask(wang, `POST /nodes/${folder}/share`, terms);
    const url = `${office.service.httpUrl}/share/${token}`;
    const see = async (query = '', Cookie = '') =>
      (await fetch(url + query, { headers: { Cookie } })).text();
    const enter = (password: string) =>
      fetch(url, {
        method: 'POST',
        headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
        body: `password=${encodeURIComponent(password)}`,
        redirect: 'manual',
      });
    return { inside, outside, see, enter };
  }

  test('shows what was shared to whoever has its password, until it expires', async () => {
    const { inside, outside, see, enter } = await share({ password: '芝麻', expireDays: 1 });
    expect(await see(`?preview=1&node=${inside}`, 'share-pass=')).not.toMatch('报价');
    const pass = (await enter('芝麻')).headers.get('Set-Cookie')?.split(';')[0];
    expect(await see(`?node=${inside}`, pass)).toMatch('报价');
    expect(await see(`?node=${outside}`, pass)).not.toMatch('底价');
    clockAhead = 25 * 60 * 60_000;
    expect(await see('', pass)).toMatch('链接已失效');
  });

  test('to a whole space leaves out what its maker may only read', async () => {
    const { id: spaceId } = await ask(wang, 'POST /spaces/team', { name: '团队' });
    await make(wang, '报价', 'DOCUMENT', { spaceId });
    const secret = await make(wang, '底价', 'DOCUMENT', { spaceId });
    await grant(secret, liu, 1);
    const { token } = await ask(liu, 'POST /shares', { resourceId: spaceId, expireDays: 0 });
    const see = async (query = '') =>
      (await fetch(`${office.service.httpUrl}/share/${token}${query}`)).text();
    expect(await see()).toMatch('报价');
    expect((await see()) + (await see(`?node=${secret}`))).not.toMatch('底价');
  });

  test('lets nobody guess for long', async () => {
    const { enter } = await share({ password: '芝麻', expireDays: 0 });
    await Promise.all(['1', '2', '3', '4', '5'].map(enter));
    expect(await (await enter('芝麻')).text()).toMatch('尝试次数过多');
  });

  const resign = () => {
    const companies = companiesOf(office.service.context);
    companies.save({ ...companies.require(wang, 1001).member, hasResigned: true });
  };

  test.each([
    ['leaves the company', resign],
    ['closes the account', () => office.request(wang, '/user/closeUser')],
  ])('ends when its maker %s', async (_, leave) => {
    const { see } = await share({ expireDays: 0 });
    expect(await see()).toMatch('报价');
    await leave();
    expect(await see()).toMatch('链接已失效');
  });
});

test('a picture that a document shows very often is left out once there is too much of it', async () => {
  const bytes = randomBytes(3 * 700 * 700);
  const noise = sharp(bytes, { raw: { width: 700, height: 700, channels: 3 } });
  const src = objectsOf(office.service.context).put(await noise.jpeg().toBuffer(), 'a.jpg');
  const content = [
    ...Array(90).fill({ type: 'image', attrs: { src } }),
    { type: 'text', text: '完' },
  ];
  const id = await make(wang, '图集', 'DOCUMENT');
  const contentJson = JSON.stringify({ type: 'doc', content });
  const { safeHtml } = await ask(wang, `POST /nodes/${id}/content`, {
    expectedRevision: 0,
    contentJson,
  });
  expect(String(safeHtml).slice(0, 40)).toMatch('<img src="data:image/jpeg');
  expect(String(safeHtml).slice(-20)).toMatch('[图片]</p>完');
});

test('nothing that a writer put into a document becomes markup', () => {
  const evil = '"><script>alert(1)</script>';
  const marks = [
    { type: 'link', attrs: { href: 'javascript:alert(1)' } },
    { type: 'link', attrs: { href: `https://a.example/${evil}` } },
    { type: 'textStyle', attrs: { color: 'red;background:url(//a.example)' } },
    { type: 'script' },
  ];
  const content = [
    {
      type: 'heading',
      attrs: { level: evil, textAlign: evil },
      content: [{ type: 'text', text: evil, marks }],
    },
    { type: 'image', attrs: { src: `https://a.example/${evil}`, alt: evil } },
    { type: 'image', attrs: { src: 'data:text/html;base64,AAAA' } },
    { type: 'tableCell', attrs: { colspan: evil } },
    { type: 'script' },
  ];
  expect(toHtml({ type: 'doc', content })).not.toMatch(/<script|javascript:|url\(|data:text/);
});
