/** The camera app of a phone, for a browser: a viewfinder and a shutter. */
import { jpegOf } from './blobs.web';
import { button, createDialog } from './fullScreenDialog.web';

/** Resolves with the photo that the person has seen and accepted, or with null. */
export async function showCamera(): Promise<Blob | null> {
  const stream = await navigator.mediaDevices.getUserMedia({
    video: { facingMode: 'environment', width: { ideal: 1920 }, height: { ideal: 1080 } },
  });
  const viewfinder = document.createElement('video');
  Object.assign(viewfinder, { srcObject: stream, muted: true, autoplay: true, playsInline: true });
  const { bar, answer, show, remove } = createDialog({ label: '相机', style });

  const aim = () => {
    const shutter = button('', review);
    shutter.className = 'shutter';
    shutter.ariaLabel = '拍照';
    // Until the first picture has come, there is nothing to take.
    shutter.disabled = true;
    viewfinder.onplaying = () => {
      shutter.disabled = false;
      shutter.focus();
    };
    bar.replaceChildren(
      button('取消', () => answer(false)),
      shutter,
    );
    viewfinder.play().catch(() => {});
  };
  const review = () => {
    viewfinder.pause();
    const accept = button('使用照片', () => answer(true));
    bar.replaceChildren(button('重拍', aim), document.createElement('span'), accept);
    accept.focus();
  };

  try {
    const isAccepted = show(viewfinder);
    aim();
    if (!(await isAccepted)) return null;
    return await jpegOf(viewfinder, {
      width: viewfinder.videoWidth,
      height: viewfinder.videoHeight,
    });
  } finally {
    for (const track of stream.getTracks()) track.stop();
    remove();
  }
}

const style = `
dialog.full-screen video { flex: 1; min-height: 0; width: 100%; }
dialog.full-screen .shutter {
  width: 72px; height: 72px; padding: 4px; border: 4px solid #fff; border-radius: 50%;
  background: #fff content-box;
}
dialog.full-screen .shutter:is(:active, :disabled) { opacity: 0.6; }
`;
