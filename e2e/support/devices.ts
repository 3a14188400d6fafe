/** What a phone's hardware and pickers give, played by the test. */
import type { FileChooser, Page } from '@playwright/test';

/** A microphone that hears a tone and a camera that sees green. Both are allowed. */
export async function plugInDevices(phone: Page): Promise<void> {
  await phone.context().grantPermissions(['microphone', 'camera']);
  await phone.evaluate(() => {
    navigator.mediaDevices.getUserMedia = async wanted => {
      if (wanted?.audio) {
        const context = new AudioContext();
        const microphone = context.createMediaStreamDestination();
        const tone = context.createOscillator();
        tone.connect(new GainNode(context, { gain: 0.2 })).connect(microphone);
        tone.start();
        return microphone.stream;
      }
      const canvas = Object.assign(document.createElement('canvas'), { width: 480, height: 640 });
      const scene = Object.assign(canvas.getContext('2d') ?? {}, { fillStyle: 'seagreen' });
      setInterval(() => (scene as CanvasRenderingContext2D).fillRect(0, 0, 480, 640), 100);
      return canvas.captureStream(10);
    };
  });
}

/** In the conversation that is open. */
export async function openTool(phone: Page, tool: string): Promise<void> {
  await phone.getByRole('button', { name: '更多功能' }).click();
  await phone.getByRole('button', { name: tool, exact: true }).click();
}

export async function pickWith(
  phone: Page,
  tool: '相册' | '文件',
  files: Parameters<FileChooser['setFiles']>[0],
): Promise<void> {
  const [chooser] = await Promise.all([phone.waitForEvent('filechooser'), openTool(phone, tool)]);
  await chooser.setFiles(files);
}

/** What a phone does when its owner opens another app, and comes back. */
export const setVisible = (phone: Page, isVisible: boolean) =>
  phone.evaluate(
    state => {
      Object.defineProperty(document, 'visibilityState', { value: state, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    },
    isVisible ? 'visible' : 'hidden',
  );

/** From now on the phone's camera sees this picture. */
export async function holdBeforeCamera(phone: Page, png: Buffer): Promise<void> {
  await phone.evaluate(
    async address => {
      const picture = await createImageBitmap(await (await fetch(address)).blob());
      const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 });
      setInterval(() => canvas.getContext('2d')?.drawImage(picture, 140, 60, 360, 360), 100);
      navigator.mediaDevices.getUserMedia = async () => canvas.captureStream(10);
    },
    `data:image/png;base64,${png.toString('base64')}`,
  );
}

/** As another program would hand it to the window, which listens once the start is done. */
export const shareInto = (phone: Page, name: string, type: string, bytes: Buffer) =>
  phone.waitForFunction(
    file => {
      const dataTransfer = new DataTransfer();
      dataTransfer.items.add(
        new File([new Uint8Array(file.bytes)], file.name, { type: file.type }),
      );
      return !window.dispatchEvent(new DragEvent('drop', { dataTransfer, cancelable: true }));
    },
    { name, type, bytes: [...bytes] },
  );
