import type { Page } from '@playwright/test';
import { documentsOf, type Text } from '../server/cloud/documents';
import { treeOf } from '../server/cloud/tree';
import { collection } from '../server/records/collection';
import type { Service } from '../server/service';
import { button, press } from './support/controls';
import { setVisible } from './support/devices';
import { expect, type Person, test } from './support/fixtures';
import { expectGlimpse } from './support/glimpse';

const PLAN = '首页改版方案';

const preview = (phone: Page) => phone.frameLocator('iframe[title="文档预览"]').locator('body');
const text = (phone: Page) => phone.frameLocator('iframe[title="文档"]').getByRole('textbox');

async function openCloud(phone: Page, ...names: string[]): Promise<Page> {
  await phone.getByRole('tab', { name: '应用' }).click();
  await press(phone, '云文档', ...names);
  return phone;
}

async function typeAfter(phone: Page, line: string, words: string): Promise<void> {
  await phone.getByRole('tab', { name: '编辑' }).click();
  await text(phone).getByText(line).click();
  await phone.keyboard.press('End');
  await phone.keyboard.insertText(words);
}

async function act(phone: Page, name: string, action: string): Promise<void> {
  await phone.getByRole('listitem').filter({ hasText: name }).getByLabel('更多操作').click();
  await press(phone, action);
}

/** The editor's page also runs in the web view of a phone that is never updated. */
function makeFramesOld(): void {
  if (self === top) return;
  for (const name of ['at', 'findLast']) Reflect.deleteProperty(Array.prototype, name);
  Reflect.deleteProperty(Object, 'hasOwn');
}

function stored({ context }: Service, name: string) {
  const [node] = treeOf(context).nodes.find(one => one.name === name);
  if (!node) throw new Error(`no node is called ${name}`);
  const documents = documentsOf(context);
  return {
    read: () => JSON.parse(documents.textOf(node).contentJson),
    /** Whatever it holds, as another client may have stored it. */
    keep: (document: object) =>
      collection<Text>(context.database, 'cloud_texts').put({
        ...documents.textOf(node),
        contentJson: JSON.stringify(document),
      }),
    moveToBin: () => treeOf(context).nodes.put({ ...node, isInBin: true }),
    write: (document: object) =>
      documents.write(node, node.ownerId, { title: name, contentJson: JSON.stringify(document) }),
  };
}

test('a new document is written, read by a colleague, and sent into a chat', async ({
  phoneOf,
}) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  await openCloud(zhang, '团队空间', '产品研发部', '新建文档');
  await zhang.getByPlaceholder('请输入文档名称').fill('上线/检查');
  await press(zhang, '创建');
  await zhang.getByRole('tab', { name: '编辑' }).click();
  // Nobody has touched the text yet: the button takes the keys there.
  await press(zhang, '引用');
  await expect(text(zhang)).toBeFocused();
  await zhang.keyboard.insertText('先备份');
  await press(zhang, '加粗');
  await expect(button(zhang, '加粗')).toHaveAttribute('aria-pressed', 'true');
  await zhang.keyboard.insertText('再发布');
  // At once: the last keys must not be left in the page.
  await zhang.getByRole('tab', { name: '预览' }).click();
  await expect(preview(zhang).locator('strong')).toHaveText('再发布');

  await openCloud(li, '团队空间', '产品研发部', '上线/检查');
  await expect(preview(li)).toHaveText('先备份再发布');

  // Before the message comes: its banner would slide over the button.
  await press(zhang, '返回', '返回', '返回', '返回');
  await zhang.getByRole('tab', { name: '首页' }).click();
  await press(li, '返回');
  await act(li, '上线/检查', '转发给好友');
  await li.getByRole('checkbox', { name: '张伟' }).click();
  await li.getByRole('button', { name: '确定' }).click();
  await press(zhang, '李娜会话');
  await zhang.getByText('上线/检查.vey', { exact: true }).click();
  await expect(text(zhang)).toHaveText('先备份再发布');
});

test('two write on in each other’s text; what both write at once becomes a copy beside it', async ({
  phoneOf,
  service,
}) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  const save = async (phone: Page, words: string) => {
    await press(phone, '手动保存');
    await expect.poll(() => JSON.stringify(stored(service, PLAN).read())).toContain(words);
  };
  await openCloud(li, PLAN);
  await expect(preview(li)).toContainText('支持深色模式');
  await typeAfter(await openCloud(zhang, PLAN), '支持深色模式', '（张伟）');
  await save(zhang, '（张伟）');
  await typeAfter(li, '支持深色模式（张伟）', '（李娜）');
  await save(li, '（张伟）（李娜）');

  await text(zhang).press('End');
  await zhang.keyboard.insertText('！');
  await press(zhang, '手动保存');
  await expectGlimpse(zhang, '副本已保存在原文档旁边', () => press(zhang, '另存为副本'));
  await expect(preview(zhang)).toContainText('支持深色模式（张伟）！');
  await press(zhang, '返回', PLAN);
  await expect(preview(zhang)).toContainText('支持深色模式（张伟）（李娜）');
  await expect(zhang.getByText('发现未保存的草稿')).toBeHidden();

  await press(li, '返回', '团队空间', '产品研发部', `${PLAN}（副本）`);
  await expect(preview(li)).toContainText('支持深色模式（张伟）！');
});

test('who comes back to a text that has grown meanwhile writes on where they were', async ({
  phoneOf,
  service,
}) => {
  const phone = await openCloud(await phoneOf('张伟'), PLAN);
  await typeAfter(phone, '支持深色模式', '，甲');
  const plan = stored(service, PLAN);
  // What the phone has not heard to be saved is its own, and stays.
  await expectGlimpse(phone, '保存成功', () => press(phone, '手动保存'));
  await text(phone).focus();
  await setVisible(phone, false);
  const more = { type: 'paragraph', content: [{ type: 'text', text: '同事加的' }] };
  plan.write({ type: 'doc', content: [more, ...plan.read().content] });
  await setVisible(phone, true);
  await expect(text(phone)).toContainText('同事加的');
  await phone.keyboard.insertText('乙');
  await expect(text(phone)).toContainText('支持深色模式，甲乙');
});

test('what was written offline outlives a reload, with the last key, and that the way back too', async ({
  phoneOf,
}) => {
  const phone = await openCloud(await phoneOf('张伟'), PLAN);
  await phone.addInitScript(makeFramesOld);
  await typeAfter(phone, '支持深色模式', '，离');
  await phone.context().setOffline(true);
  await press(phone, '手动保存');
  await expect(button(phone, '手动保存')).toHaveText('保存失败');
  await phone.context().setOffline(false);
  await text(phone).press('End');
  await phone.keyboard.insertText('线');
  // The editor's page hands a key on in the next moment, which takes a busy machine a while.
  await text(phone).evaluate(() => new Promise(resolve => setTimeout(resolve)));
  await phone.reload();

  await openCloud(phone, PLAN, '恢复');
  await typeAfter(phone, '支持深色模式，离线', '也能写');
  await press(phone, '返回', PLAN, '恢复');
  await phone.getByRole('tab', { name: '预览' }).click();
  await expect(preview(phone)).toContainText('支持深色模式，离线也能写');
});

test('a paste that could not be read back is refused, and what was written stays', async ({
  phoneOf,
  service,
}) => {
  const phone = await openCloud(await phoneOf('张伟'), PLAN);
  await typeAfter(phone, '支持深色模式', '，先写的');
  for (const [html, reason] of [
    [`${'<blockquote>'.repeat(100)}深`, '嵌套层级过多'],
    ['<table><td colspan="300000">宽</table>', '跨度超过'],
  ] as const) {
    await expectGlimpse(phone, reason, () =>
      text(phone).evaluate((page, pasted) => {
        const clipboardData = new DataTransfer();
        clipboardData.setData('text/html', pasted);
        page.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }));
      }, html),
    );
  }
  await press(phone, '手动保存');
  await expect.poll(() => JSON.stringify(stored(service, PLAN).read())).toContain('先写的');
});

test('pasted pictures are part of the document, and a copied table keeps its rows', async ({
  phoneOf,
}) => {
  const phone = await openCloud(await phoneOf('张伟'), PLAN);
  await typeAfter(phone, '支持深色模式', '：');
  await text(phone).evaluate(page => {
    const clipboardData = new DataTransfer();
    for (const name of ['one', 'two']) {
      clipboardData.items.add(new File([name], name, { type: 'image/png' }));
    }
    page.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }));
  });
  await expect(text(phone).locator('img[src^="data:image/png;base64,"]')).toHaveCount(2);

  await phone.keyboard.press('Control+A');
  const copied = await text(phone).evaluate(page => {
    const clipboardData = new DataTransfer();
    page.dispatchEvent(new ClipboardEvent('copy', { clipboardData, bubbles: true }));
    return clipboardData.getData('text/plain');
  });
  expect(copied).toContain('\n视觉设计\t王芳\t第 1 周\n');
});

test('a text whose document was deleted meanwhile is found again, and becomes a copy', async ({
  phoneOf,
  service,
}) => {
  const phone = await openCloud(await phoneOf('张伟'), PLAN);
  await typeAfter(phone, '支持深色模式', '，还没保存');
  stored(service, PLAN).moveToBin();
  await press(phone, '手动保存');
  await expect(button(phone, '另存为副本')).toBeVisible();
  await press(phone, '返回', PLAN, '另存为副本');
  await expect(preview(phone)).toContainText('支持深色模式，还没保存');
});

test('editing gives back what the editor does not know, and runs none of it', async ({
  phoneOf,
  service,
}) => {
  const words = (text: string, more = {}) => ({ type: 'text', text, ...more });
  const paragraph = (...content: object[]) => ({ type: 'paragraph', content });
  const link = { type: 'link', attrs: { href: 'javascript:document.body.remove()', track: 1 } };
  const untouched = [
    { ...paragraph(words('</script>链接', { marks: [link] })), attrs: { id: 'a' }, note: 'kept' },
    { type: 'image', attrs: { src: 'x" onerror="document.body.remove()', flipX: true } },
    { content: [words('without a type')] },
    { type: 'columnContainer', content: [{ type: 'column', content: [paragraph(words('栏'))] }] },
  ];
  const documentWith = (first: string) => ({
    type: 'doc',
    content: [{ ...paragraph(words(first)), attrs: { lineHeight: 2 } }, ...untouched],
  });
  const plan = stored(service, PLAN);
  plan.write(documentWith('开头'));

  const phone = await openCloud(await phoneOf('张伟'), PLAN);
  await preview(phone).getByText('链接').click();
  await typeAfter(phone, '开头', '改了');
  await text(phone).getByText('链接').click();
  await phone.getByRole('tab', { name: '预览' }).click();
  await expect(preview(phone)).toContainText('开头改了');
  expect(plan.read()).toEqual(documentWith('开头改了'));
});

test.describe('on an Android phone', () => {
  test.use({ userAgent: 'Linux; Android 13 AppleWebKit/537 Chrome/124 Mobile', hasTouch: true });

  test('a tick moves nothing, Enter leaves an inner list, and below a table one writes on', async ({
    phoneOf,
    service,
  }) => {
    const within = (type: string, ...content: object[]) => ({ type, content });
    const line = (text: string) => within('paragraph', { type: 'text', text });
    const inner = within('bulletList', within('listItem', line('内')));
    const left = { type: 'listItem', content: [{ type: 'paragraph' }] };
    const table = within('table', within('tableRow', within('tableCell', line('格'))));
    const top = Array.from({ length: 60 }, (_, index) => line(`第${index}行`));
    const tasks = (more?: object) =>
      within(
        'taskList',
        ...['订票', '订房'].map(name => ({ ...within('taskItem', line(name)), ...more })),
      );
    const plan = stored(service, PLAN);
    plan.write({
      type: 'doc',
      content: [
        ...top,
        tasks(),
        within(
          'bulletList',
          within('listItem', line('外'), { ...inner, content: [...inner.content, left] }),
        ),
        table,
      ],
    });
    const phone = await openCloud(await phoneOf('张伟'), PLAN);
    await phone.getByRole('tab', { name: '编辑' }).click();
    const box = text(phone).getByRole('checkbox').first();
    await box.tap();
    await expect(text(phone)).not.toBeFocused();
    await expect(box).toBeInViewport();

    await text(phone).locator('li li').last().click();
    await phone.keyboard.press('Enter');
    await phone.keyboard.insertText('又');
    // Beside the box, and one writes on.
    await text(phone)
      .locator('label')
      .last()
      .tap({ position: { x: 29, y: 12 } });
    await phone.keyboard.insertText('外');
    const { height = 0 } = (await text(phone).boundingBox()) ?? {};
    await text(phone).tap({ position: { x: 100, y: height - 20 } });
    await phone.keyboard.insertText('最后');
    await phone.getByRole('tab', { name: '预览' }).click();
    await expect(preview(phone)).toContainText('最后');
    expect(plan.read().content.slice(top.length)).toEqual([
      tasks({ attrs: { checked: true } }),
      within('bulletList', within('listItem', line('外'), inner), within('listItem', line('又外'))),
      table,
      line('最后'),
    ]);
  });
});

test('a link opens in the browser while a picture is still on its way, and a giant cell freezes nothing', async ({
  phoneOf,
  service,
}) => {
  const link = { type: 'link', attrs: { href: `${service.httpUrl}/pages/onboarding` } };
  const within = (type: string, inner: object, attrs = {}) => ({ type, attrs, content: [inner] });
  const paragraph = within('paragraph', { type: 'text', text: '指引', marks: [link] });
  const cell = within('tableCell', paragraph, { colspan: 10_000_000 });
  const picture = { type: 'image', attrs: { src: 'https://slow.example/a.png' } };
  const content = [within('table', within('tableRow', cell)), picture];
  stored(service, PLAN).keep({ type: 'doc', content });
  const phone = await phoneOf('张伟');
  await phone.route('https://slow.example/**', () => {});

  await openCloud(phone, PLAN);
  await phone.getByRole('tab', { name: '编辑' }).click();
  await expect(phone.getByText('编辑器无法打开这篇文档')).toBeVisible();
  await press(phone, '确定');
  await preview(phone).getByText('指引').click();
  await expect(phone.getByRole('tab', { name: '预览' })).toBeHidden();
});

test('a folder goes to the bin and back, takes a file, and opens by a link with a password', async ({
  phoneOf,
  page: stranger,
}) => {
  const open = async (person: Person) => openCloud(await phoneOf(person), '团队空间', '产品研发部');
  const [phone, guest] = await Promise.all([open('张伟'), open('刘洋')]);
  const remove = async (from: Page) => {
    await act(from, '会议纪要', '删除');
    return from.getByRole('alertdialog').getByRole('button', { name: '删除' }).click();
  };
  await expectGlimpse(guest, '仅所有者可以进行此操作', () => remove(guest));
  await expect(guest.getByRole('alertdialog')).toBeHidden();
  await remove(phone);
  await expectGlimpse(phone, '已移入回收站', () => press(phone, '仍要删除'));
  await expect(button(phone, '会议纪要')).toBeHidden();
  await press(phone, '返回', '返回', '回收站');
  const deleted = phone.getByRole('group', { name: '会议纪要' });
  await deleted.getByRole('button', { name: '恢复' }).click();
  await expect(deleted).toBeHidden();

  await press(phone, '返回', '团队空间', '产品研发部', '会议纪要', '上传文件');
  const chooser = phone.waitForEvent('filechooser');
  await press(phone, '从文件选择');
  await (await chooser).setFiles(['test/documents/report.pdf', 'test/documents/budget.xlsx']);
  await expect(button(phone, 'report.pdf')).toBeVisible();

  await press(phone, '返回');
  await act(phone, '会议纪要', '分享');
  await phone.getByPlaceholder('留空则无需密码').fill('芝麻开门');
  await press(phone, '创建链接');
  await stranger.goto(await phone.getByText(/\/share\//).innerText());
  await stranger.getByLabel('访问密码').fill('芝麻关门');
  await press(stranger, '查看');
  await expect(stranger.getByText('密码错误')).toBeVisible();
  await expect(stranger.getByLabel('访问密码')).toBeFocused();
  await stranger.getByLabel('访问密码').fill('芝麻开门');
  await press(stranger, '查看');
  await expect(stranger.getByRole('link')).toHaveCount(3);
  await stranger.getByRole('link', { name: '产品周会纪要' }).click();
  await expect(stranger.getByText('首页改版按原计划推进。')).toBeVisible();
  await stranger.goBack();
  await expect(stranger.getByRole('link')).toHaveCount(3);
  // The password is no step on the way back.
  await stranger.goBack();
  await expect(stranger).toHaveURL('about:blank');
});
