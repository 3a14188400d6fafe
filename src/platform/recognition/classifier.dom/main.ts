/**
 * Scores pictures for explicit content: a worker in a browser, a page in a phone's hidden web view.
 * scripts/classifier.ts makes one script of this, the model and the runtime.
 */
import { setWasmPaths } from '@tensorflow/tfjs-backend-wasm';
import plainRuntime from '@tensorflow/tfjs-backend-wasm/dist/tfjs-backend-wasm.wasm';
import simdRuntime from '@tensorflow/tfjs-backend-wasm/dist/tfjs-backend-wasm-simd.wasm';
import * as tf from '@tensorflow/tfjs-core';
import { type LayersModel, loadLayersModel } from '@tensorflow/tfjs-layers';
import layout from '../../../../assets/nsfw/model.json';
import weights from '../../../../assets/nsfw/weights.bin';

const SIDE = 224;

const { ReactNativeWebView: app = self } = self as {
  ReactNativeWebView?: Pick<Worker, 'postMessage'>;
};
const post = (message: object) => app.postMessage(JSON.stringify(message));

loadModel().then(
  model => {
    // Android delivers to the document, and there it doesn't bubble.
    self.addEventListener('message', ({ data }) => answer(model, data), { capture: true });
    post({ type: 'warmup', ok: true, backend: 'cpu' });
  },
  () => post({ type: 'warmup', ok: false, backend: 'unknown' }),
);

async function loadModel(): Promise<LayersModel> {
  const addressOf = (bytes: BlobPart) =>
    URL.createObjectURL(new Blob([bytes], { type: 'application/wasm' }));
  tf.env().set('WASM_HAS_MULTITHREAD_SUPPORT', false);
  setWasmPaths({
    'tfjs-backend-wasm.wasm': addressOf(plainRuntime),
    'tfjs-backend-wasm-simd.wasm': addressOf(simdRuntime),
    'tfjs-backend-wasm-threaded-simd.wasm': 'unused',
  });
  await tf.setBackend('wasm');
  return loadLayersModel(tf.io.fromMemory({ ...layout, weightData: weights.buffer }));
}

async function answer(model: LayersModel, request: string): Promise<void> {
  const { id, dataUrl } = JSON.parse(request);
  try {
    const pixels = await pixelsOf(dataUrl);
    const [, hentai, , porn, sexy] = tf.tidy(() => {
      const input = tf.expandDims(tf.div(tf.cast(tf.browser.fromPixels(pixels), 'float32'), 255));
      return Array.from((model.predict(input) as tf.Tensor).dataSync());
    });
    post({ type: 'result', id, scores: { porn, hentai, sexy } });
  } catch (error) {
    post({ type: 'error', id, message: String(error) });
  }
}

/** The app sends squares. */
async function pixelsOf(dataUrl: string): Promise<ImageData> {
  const picture = await createImageBitmap(await (await fetch(dataUrl)).blob());
  const canvas =
    typeof document === 'undefined'
      ? new OffscreenCanvas(SIDE, SIDE).getContext('2d')
      : Object.assign(document.createElement('canvas'), { width: SIDE, height: SIDE }).getContext(
          '2d',
        );
  if (!canvas) throw new Error('No canvas');
  canvas.drawImage(picture, 0, 0, SIDE, SIDE);
  picture.close();
  return canvas.getImageData(0, 0, SIDE, SIDE);
}
