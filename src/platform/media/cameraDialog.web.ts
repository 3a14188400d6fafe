/** The camera app of a phone, for a browser: a native <dialog> with a viewfinder and a shutter. */
import { onBackPress } from '../screen/backButton.web';
import { jpegOf } from './blobs.web';

/** Resolves with the photo that the person has seen and accepted, or with null. */
export async function showCamera(): Promise<Blob | null> {
  const stream = await navigator.mediaDevices.getUserMedia({
    video: { facingMode: 'environment', width: { ideal: 1920 }, height: { ideal: 1080 } },
  });
  const viewfinder = document.createElement('video');
  Object.assign(viewfinder, { srcObject: stream, muted: true, autoplay: true, playsInline: true });
  const controls = document.createElement('div');
  const dialog = document.createElement('dialog');
  dialog.className = 'camera';
  dialog.ariaLabel = '相机';
  dialog.append(Object.assign(document.createElement('style'), { textContent: css }));
  dialog.append(viewfinder, controls);

  const { promise, resolve } = Promise.withResolvers<boolean>();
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
    controls.replaceChildren(
      button('取消', () => resolve(false)),
      shutter,
    );
    viewfinder.play().catch(() => {});
  };
  const review = () => {
    viewfinder.pause();
    const accept = button('使用照片', () => resolve(true));
    controls.replaceChildren(button('重拍', aim), document.createElement('span'), accept);
    accept.focus();
  };
  dialog.onclose = () => resolve(false);
  const leaveBackButton = onBackPress(() => {
    resolve(false);
    return true;
  });
  document.body.append(dialog);
  aim();
  dialog.showModal();

  try {
    if (!(await promise)) return null;
    return await jpegOf(viewfinder, {
      width: viewfinder.videoWidth,
      height: viewfinder.videoHeight,
    });
  } finally {
    for (const track of stream.getTracks()) track.stop();
    leaveBackButton();
    dialog.close();
    dialog.remove();
  }
}

const button = (textContent: string, onclick: () => void) =>
  Object.assign(document.createElement('button'), { textContent, onclick });

const css = `
dialog.camera {
  display: flex; flex-direction: column; width: 100vw; height: 100dvh; max-width: none;
  max-height: none; padding: 0; border: 0; background: #000;
}
dialog.camera video { flex: 1; min-height: 0; width: 100%; }
dialog.camera div {
  display: grid; grid-template-columns: 1fr 72px 1fr; place-items: center; height: 136px;
}
dialog.camera button {
  min-height: 44px; padding: 0 16px; border: 0; background: none; color: #fff;
  font: 17px system-ui, sans-serif; cursor: pointer;
}
dialog.camera .shutter {
  width: 72px; height: 72px; padding: 4px; border: 4px solid #fff; border-radius: 50%;
  background: #fff content-box;
}
dialog.camera .shutter:is(:active, :disabled) { opacity: 0.6; }
`;
