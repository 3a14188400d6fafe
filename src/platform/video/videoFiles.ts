import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import { createVideoPlayer, type VideoPlayer } from 'expo-video';
import { PROBE_TIMEOUT, type VideoFiles } from './videoFiles.types';

export const videoFiles: VideoFiles = {
  durationOf: path => withPlayer(path, async player => player.duration),

  frameAt: (path, { seconds, maxSide }) =>
    withPlayer(path, async player => {
      const limits = { maxWidth: maxSide, maxHeight: maxSide };
      const [frame] = await player.generateThumbnailsAsync(seconds, limits);
      if (!frame) throw new Error('No frame');
      const picture = await ImageManipulator.manipulate(frame).renderAsync();
      const { uri, width, height } = await picture.saveAsync({ format: SaveFormat.JPEG });
      return { path: uri, width, height };
    }),
};

async function withPlayer<Result>(path: string, use: (player: VideoPlayer) => Promise<Result>) {
  const player = createVideoPlayer(path);
  player.muted = true;
  let timer: ReturnType<typeof setTimeout> | undefined;
  try {
    await new Promise<void>((resolve, reject) => {
      timer = setTimeout(() => reject(new Error('The video did not load')), PROBE_TIMEOUT);
      player.addListener('statusChange', ({ status, error }) => {
        if (status === 'readyToPlay') resolve();
        if (status === 'error') reject(new Error(error?.message));
      });
    });
    return await use(player);
  } finally {
    clearTimeout(timer);
    player.release();
  }
}
