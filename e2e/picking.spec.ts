import { execFileSync } from 'node:child_process';
import ffmpeg from '@ffmpeg-installer/ffmpeg';
import type { Page } from '@playwright/test';
import sharp from 'sharp';
import { webConfigOf } from '../server/operator/webConfig';
import type { Service } from '../server/service';
import { openTool, pickWith, plugInDevices } from './support/devices';
import { expect, test } from './support/fixtures';

/** The classifier takes a necktie for skin, and a dog for a dog. */
async function photoOf(name: 'necktie' | 'dog') {
  const key = { necktie: '1f454', dog: '1f436' }[name];
  const emoji = sharp(`node_modules/@lobehub/fluent-emoji-3d/assets/${key}.webp`);
  const buffer = await emoji.resize(224).flatten({ background: '#fff' }).jpeg().toBuffer();
  return { name: `${name}.jpg`, mimeType: 'image/jpeg', buffer };
}

async function videoOf(name: 'necktie' | 'dog') {
  const command = '-f image2pipe -c:v mjpeg -i - -vf loop=40:1,setpts=N/25/TB -crf 4 -b:v 2M -y';
  const path = test.info().outputPath(`${name}.webm`);
  execFileSync(ffmpeg.path, [...command.split(' '), path], {
    input: (await photoOf(name)).buffer,
    stdio: 'pipe',
  });
  return path;
}

const setGate = (service: Service, setting: object) =>
  webConfigOf(service.context).put({ id: 'NSFW_GATE_SETTING', value: JSON.stringify(setting) });

function watchRequests(service: Service) {
  const paths = { uploaded: [] as string[], classifier: [] as string[] };
  service.faults.onRequest(({ method, path }) => {
    if (method === 'PUT') paths.uploaded.push(path);
    if (path.startsWith('/nsfw/')) paths.classifier.push(path);
    return undefined;
  });
  return paths;
}

/** A picture waits only seconds for the classifier, and a busy machine may need more to load it. */
async function warmUpClassifier(phone: Page): Promise<void> {
  const heard = await phone.evaluateHandle(() => {
    const texts: unknown[] = [];
    window.Worker = class extends Worker {
      constructor(...given: ConstructorParameters<typeof Worker>) {
        super(...given);
        this.addEventListener('message', ({ data }) => texts.push(data));
      }
    };
    return texts;
  });
  await pickWith(phone, '相册', []);
  await phone.waitForFunction(texts => String(texts).includes('warmup'), heard);
}

const openChat = (phone: Page) => phone.getByRole('button', { name: '李娜会话' }).click();

test('of what is picked, the refused and the unreadable stay on the phone', async ({
  phoneOf,
  service,
}) => {
  setGate(service, { enabled: true, threshold: 0.5 });
  const { uploaded, classifier } = watchRequests(service);
  const zhang = await phoneOf('张伟');
  await openChat(zhang);
  expect(classifier).toEqual([]);
  await warmUpClassifier(zhang);

  const broken = { name: 'broken.png', mimeType: 'image/png', buffer: Buffer.from('no picture') };
  await pickWith(zhang, '相册', [await photoOf('necktie'), broken, await photoOf('dog')]);
  for (const words of ['无法读取 broken.png', '该内容疑似违规，无法发送']) {
    await expect(zhang.getByRole('alertdialog')).toContainText(words);
    await zhang.getByRole('button', { name: '确定' }).click();
  }
  await expect.poll(() => uploaded.length).toBe(1);

  await pickWith(zhang, '文件', await videoOf('necktie'));
  await expect(zhang.getByRole('alertdialog', { name: '无法发送' })).toBeVisible();
  await zhang.getByRole('button', { name: '确定' }).click();

  await zhang.getByRole('button', { name: '表情' }).click();
  await zhang.getByRole('tab', { name: '贴图' }).click();
  const choosing = zhang.waitForEvent('filechooser');
  await zhang.getByRole('button', { name: '添加贴图' }).click();
  await (await choosing).setFiles(await photoOf('necktie'));
  await expect(zhang.getByText('该内容疑似违规，无法发送')).toBeVisible();
  expect(uploaded).toHaveLength(1);
});

test('a photo is taken and sent; a gate that is off loads nothing', async ({
  phoneOf,
  service,
}) => {
  setGate(service, { enabled: false });
  const { uploaded, classifier } = watchRequests(service);
  const zhang = await phoneOf('张伟');
  await openChat(zhang);
  await plugInDevices(zhang);
  await openTool(zhang, '相机');
  for (const name of ['拍照', '重拍', '拍照', '使用照片']) {
    await zhang.getByRole('button', { name, exact: true }).click();
  }
  await expect.poll(() => uploaded).toEqual([expect.stringMatching(/\.jpg$/)]);
  expect(classifier).toEqual([]);
});
