import type { Page } from '@playwright/test';
import { plugInDevices } from './support/devices';
import { expect, test } from './support/fixtures';
import { expectGlimpse } from './support/glimpse';

async function press(phone: Page) {
  await phone.getByRole('button', { name: '按住说话' }).hover();
  await phone.mouse.down();
}

/** Holds for two seconds, of which the encoder may drop the last bit, slides, and lets go. */
async function talk(phone: Page, slide?: { x: number; y: number; says: string }) {
  await press(phone);
  await expect(phone.getByText(/^0:(?!0[01])\d\d$/)).toBeVisible();
  if (slide) {
    await phone.mouse.move(slide.x, slide.y);
    await expect(phone.getByText(slide.says)).toBeVisible();
  }
  await phone.mouse.up();
}

/** The next press then comes while the last recording is still being closed. */
const slowEncoderDown = (phone: Page) =>
  phone.evaluate(() => {
    const { stop } = MediaRecorder.prototype;
    MediaRecorder.prototype.stop = function () {
      setTimeout(() => stop.call(this), 500);
    };
  });

test('hold to talk: sent and played, cancelled, turned into text', async ({ phoneOf, service }) => {
  const [zhang, li] = await Promise.all([phoneOf('张伟'), phoneOf('李娜')]);
  await zhang.getByRole('button', { name: '李娜会话' }).click();
  await li.getByRole('button', { name: '张伟会话' }).click();
  await plugInDevices(zhang);
  await slowEncoderDown(zhang);
  await zhang.getByRole('button', { name: '切换到语音输入' }).click();

  await talk(zhang, { x: 195, y: 600, says: '松开手指，取消发送' });
  await talk(zhang);
  const voice = li.getByRole('button', { name: /^播放语音/ });
  await expectGlimpse(li, '停止播放', () => voice.click());
  await expect(voice).toHaveCount(1);
  await expect(li.getByText('语音播放失败')).toBeHidden();

  const transcribe = async () => {
    await voice.click({ button: 'right' });
    await li.getByRole('button', { name: '转文字' }).click();
  };
  const mend = service.faults.onRequest(({ path }) =>
    path.endsWith('/stt/url') ? { status: 500, body: {} } : undefined,
  );
  await transcribe();
  await expect(li.getByText('识别失败')).toBeVisible();
  mend();
  await transcribe();
  const heard = li.getByRole('group', { name: '张伟' }).getByText(/^（演示：听到 [1-9]/);
  await expect(heard).toHaveCount(1);

  // As Firefox, which has no encoder that phones understand.
  await zhang.evaluate(() => {
    MediaRecorder.isTypeSupported = () => false;
  });
  await talk(zhang, { x: 340, y: 810, says: '松开手指，转成文字' });
  await expect(heard).toHaveCount(2);

  await li.reload();
  await li.getByRole('button', { name: '张伟会话' }).click();
  await expect(heard).toHaveCount(2);
  await expect(voice).toHaveCount(1);
});

test('a refused microphone says how to allow it', async ({ phoneOf }) => {
  const zhang = await phoneOf('张伟');
  await zhang.getByRole('button', { name: '李娜会话' }).click();
  await zhang.getByRole('button', { name: '切换到语音输入' }).click();
  await press(zhang);
  await expect(zhang.getByRole('alertdialog')).toContainText('用于发送语音消息');
  await zhang.mouse.up();
  await zhang.getByRole('button', { name: '知道了' }).click();
  await expect(zhang.getByRole('alertdialog', { name: '无法录音' })).toContainText('网站设置');
  await expect(zhang.getByText('正在准备录音...')).toBeHidden();
});
