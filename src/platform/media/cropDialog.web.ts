/** A phone's screen for choosing a square of a picture, for a browser. */
import { jpegOf } from './blobs.web';
import { button, createDialog } from './fullScreenDialog.web';

const LARGEST_ZOOM = 4;
/** Pixels of the result; no caller wants more. */
const LARGEST_SIDE = 1500;

/** How far an arrow key moves the picture, in sides of the square. */
const STEP = 0.05;
const ARROWS: Record<string, [right: number, down: number]> = {
  ArrowLeft: [-STEP, 0],
  ArrowRight: [STEP, 0],
  ArrowUp: [0, -STEP],
  ArrowDown: [0, STEP],
};

/** Resolves with the chosen square as a JPEG, or with null. */
export async function showCrop(picture: ImageBitmap): Promise<Blob | null> {
  const view = createView(picture);
  const zoom = Object.assign(document.createElement('input'), {
    type: 'range',
    min: '1',
    max: String(LARGEST_ZOOM),
    step: '0.05',
    value: '1',
    ariaLabel: '缩放',
    oninput: () => view.zoomTo(zoom.valueAsNumber),
  });
  const { bar, answer, show, remove } = createDialog({ label: '裁剪图片', style });
  bar.append(
    button('取消', () => answer(false)),
    zoom,
    button('选取', () => answer(true)),
  );

  const { stage, frame } = view;
  frame.onkeydown = ({ key }) => {
    if (key === 'Enter') answer(true);
    view.move(...(ARROWS[key] ?? [0, 0]));
  };
  stage.onwheel = ({ deltaY }) => {
    zoom.valueAsNumber -= Math.sign(deltaY) * 0.1;
    view.zoomTo(zoom.valueAsNumber);
  };
  stage.onpointerdown = down => {
    let last = down;
    stage.setPointerCapture(down.pointerId);
    stage.onpointermove = next => {
      if (next.pointerId !== down.pointerId) return;
      const side = frame.clientWidth;
      view.move((next.clientX - last.clientX) / side, (next.clientY - last.clientY) / side);
      last = next;
    };
  };
  stage.onlostpointercapture = () => {
    stage.onpointermove = null;
  };

  if (!(await show(stage).finally(remove))) return null;
  const { x, y, side } = view.square();
  const cut = await createImageBitmap(picture, x, y, side, side);
  const width = Math.min(side, LARGEST_SIDE);
  return jpegOf(cut, { width, height: width }, 0.95).finally(() => cut.close());
}

/** The picture behind a square frame, which it always fills. */
function createView(picture: ImageBitmap) {
  const { width, height } = picture;
  // A phone's browser leaves a canvas of a whole photo's size blank.
  const scale = Math.min(1, (2 * LARGEST_SIDE) / Math.max(width, height));
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width: Math.ceil(width * scale), height: Math.ceil(height * scale) });
  canvas.getContext('2d')?.drawImage(picture, 0, 0, canvas.width, canvas.height);
  const frame = Object.assign(document.createElement('div'), {
    className: 'frame',
    role: 'application',
    ariaLabel: '拖动图片，或用方向键移动',
    tabIndex: 0,
  });
  const stage = Object.assign(document.createElement('div'), { className: 'stage' });
  frame.append(canvas);
  stage.append(frame);

  // In the picture's pixels.
  const centre = { x: width / 2, y: height / 2 };
  let side = Math.min(width, height);
  const square = () => ({ x: centre.x - side / 2, y: centre.y - side / 2, side });

  function move(right: number, down: number): void {
    const within = (at: number, length: number) =>
      Math.min(Math.max(at, side / 2), length - side / 2);
    centre.x = within(centre.x - right * side, width);
    centre.y = within(centre.y - down * side, height);
    const share = (pixels: number) => `${(100 * pixels) / side}%`;
    const { x, y } = square();
    Object.assign(canvas.style, { left: share(-x), top: share(-y), width: share(width) });
  }
  function zoomTo(zoom: number): void {
    side = Math.ceil(Math.min(width, height) / zoom);
    move(0, 0);
  }
  zoomTo(1);
  return { stage, frame, square, move, zoomTo };
}

const style = `
dialog.full-screen .stage {
  flex: 1; display: grid; place-items: center; min-height: 0; overflow: clip; cursor: move;
  touch-action: none; user-select: none;
}
dialog.full-screen .frame {
  position: relative; width: min(100vw - 48px, 100dvh - 184px, 420px); aspect-ratio: 1; outline: 0;
}
dialog.full-screen .frame canvas { position: absolute; background: #fff; }
dialog.full-screen .frame::after {
  content: ''; position: absolute; inset: 0; border: 1px solid #fff;
  box-shadow: 0 0 0 100vmax rgb(0 0 0 / 60%);
}
dialog.full-screen .frame:focus-visible::after { border-width: 3px; }
dialog.full-screen input { width: 140px; accent-color: #fff; }
`;
