import { readFile } from 'node:fs/promises';
import type { FileChooser, Page } from '@playwright/test';
import { answer, pressLast, saying } from './support/controls';
import { expect, test, write } from './support/fixtures';

async function pick(
  phone: Page,
  name: string | RegExp,
  file: Parameters<FileChooser['setFiles']>[0],
) {
  const [chooser] = await Promise.all([phone.waitForEvent('filechooser'), pressLast(phone, name)]);
  await chooser.setFiles(file);
}

async function beginPersona(phone: Page, way: RegExp): Promise<void> {
  await phone.getByRole('tab', { name: '应用' }).click();
  await pressLast(phone, '虚拟人格');
  await pressLast(phone, '创建虚拟人格');
  await pressLast(phone, way);
}

test('a persona from a novel is edited, found among the contacts, answers, and leaves nothing behind', async ({
  phoneOf,
}) => {
  const phone = await phoneOf('张伟');
  await beginPersona(phone, /小说导入/);
  await phone.getByPlaceholder('请输入小说中的人物姓名').fill(' 黛玉 ');
  await pick(phone, '上传头像', 'assets/readme.png');
  await pressLast(phone, '选取');
  await expect(saying(phone, '点击更换头像')).toBeVisible();
  await pressLast(phone, '朋友');
  const novel = Buffer.from('天亮了。黛玉在窗下读书。');
  await pick(phone, /点击上传小说文件/, {
    name: '红楼.txt',
    mimeType: 'text/plain',
    buffer: novel,
  });
  await expect(saying(phone, '红楼.txt')).toBeVisible();
  await pressLast(phone, '创建虚拟人格');
  await answer(phone, '确定');
  await expect(saying(phone, '黛玉在窗下读书')).toBeVisible();

  await pressLast(phone, '编辑黛玉');
  await phone.getByPlaceholder('名称 *').fill('林黛玉');
  await pressLast(phone, '保存修改');
  await answer(phone, '确定');
  await expect(phone.getByRole('switch', { name: '启用林黛玉' })).toBeChecked();
  await pressLast(phone, '返回');
  await phone.getByRole('tab', { name: '通讯录' }).click();
  await pressLast(phone, /^林黛玉/);
  await pressLast(phone, '发消息');
  await write(phone, '在读什么？');
  await expect(saying(phone, /【演示回复】.*在读什么/)).toBeVisible();

  await pressLast(phone, '返回');
  await pressLast(phone, '返回');
  await phone.getByRole('tab', { name: '应用' }).click();
  await pressLast(phone, '虚拟人格');
  await pressLast(phone, '删除林黛玉');
  await answer(phone, '删除');
  await pressLast(phone, '返回');
  await phone.getByRole('tab', { name: '首页' }).click();
  await expect(phone.getByText('黛玉')).toHaveCount(0);
});

test('a task goes from the chat through a question and an approval to its file', async ({
  phoneOf,
}) => {
  const phone = await phoneOf('张伟');
  await beginPersona(phone, /AI 助手/);
  await phone.getByRole('textbox', { name: '名称' }).fill('小助');
  await pressLast(phone, '创建 AI 助手');
  await expect(phone.getByRole('heading', { name: '创建虚拟人格' })).toBeVisible();
  await pressLast(phone, '返回');
  await pressLast(phone, '返回');
  await phone.getByRole('tab', { name: '首页' }).click();
  await pressLast(phone, /^小助会话/);

  await write(phone, '写周报，先失败一次');
  await saying(phone, '没有完成').click();
  await pressLast(phone, '重试');
  await phone.getByPlaceholder('输入你的回答').fill('给团队');
  await pressLast(phone, '发送回答');
  await pressLast(phone, '允许一次');
  const [download] = await Promise.all([
    phone.waitForEvent('download'),
    pressLast(phone, /任务结果\.md.*打开/),
  ]);
  expect(await readFile(await download.path(), 'utf8')).toContain('读者：给团队');

  await pressLast(phone, '返回');
  await pressLast(phone, '任务');
  await expect(phone.getByRole('button', { name: /^写周报/ })).toHaveText([/已完成/, /执行出错/]);
});

test('a waiting task is cancelled, and its assistant is offered to no group', async ({
  phoneOf,
}) => {
  const phone = await phoneOf('王芳');
  await pressLast(phone, /^设计助理会话/);
  await pressLast(phone, '任务');
  await pressLast(phone, /^起草.*待回答/);
  await pressLast(phone, '取消任务');
  await answer(phone, '取消任务');
  await expect(saying(phone, '已取消')).toBeVisible();
  await expect(phone.getByPlaceholder('输入你的回答')).toBeHidden();

  await pressLast(phone, '返回');
  await expect(phone.getByRole('button', { name: /^起草.*已取消/ })).toBeVisible();
  await pressLast(phone, '返回');
  await pressLast(phone, '返回');
  await pressLast(phone, '新建');
  await phone.getByText('发起群聊').click();
  await expect(phone.getByRole('checkbox')).toHaveCount(3);
});
