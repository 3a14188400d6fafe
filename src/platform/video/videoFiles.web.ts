import { jpegOf, keepBlob, withAddress } from '../media/blobs.web';
import { PROBE_TIMEOUT, type VideoFiles } from './videoFiles.types';

export const videoFiles: VideoFiles = {
  durationOf: path => withVideo(path, async video => video.duration),

  frameAt: (path, { seconds, maxSide }) =>
    withVideo(path, async video => {
      video.currentTime = seconds;
      await event(video, 'seeked');
      const { videoWidth, videoHeight } = video;
      const scale = Math.min(1, maxSide / Math.max(videoWidth, videoHeight));
      const size = {
        width: Math.round(videoWidth * scale),
        height: Math.round(videoHeight * scale),
      };
      return { path: await keepBlob(await jpegOf(video, size), 'pictures', '.jpg'), ...size };
    }),
};

const withVideo = <Result>(path: string, use: (video: HTMLVideoElement) => Promise<Result>) =>
  withAddress(path, async src => {
    const video = Object.assign(document.createElement('video'), { muted: true, src });
    try {
      await event(video, 'loadedmetadata');
      return await use(video);
    } finally {
      // Gives the decoder back.
      video.removeAttribute('src');
      video.load();
    }
  });

const event = (video: HTMLVideoElement, name: 'loadedmetadata' | 'seeked') =>
  new Promise((resolve, reject) => {
    video.addEventListener(name, resolve);
    video.onerror = () => reject(new Error(video.error?.message));
    setTimeout(() => reject(new Error('The video did not load')), PROBE_TIMEOUT);
  });
