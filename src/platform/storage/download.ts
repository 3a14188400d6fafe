import { type DownloadTask, type DownloadTaskOptions, File } from 'expo-file-system';
import { Platform } from 'react-native';
import { appActivity } from '../system/activity';

export const download = (url: string, place: File, options: DownloadTaskOptions): Promise<void> =>
  (Platform.OS === 'ios' ? onIphone : onAndroid)(url, place, options);

/**
 * Ten seconds without a byte, a ride in a lift, end the library's plain download there. Its task waits for a
 * minute, but says nothing when it is cancelled in the midst of a file.
 */
async function onAndroid(url: string, place: File, options: DownloadTaskOptions): Promise<void> {
  const cancelled = new Promise<never>((_, reject) =>
    options.signal?.addEventListener('abort', () => reject(new Error('Cancelled'))),
  );
  await Promise.race([File.createDownloadTask(url, place, options).downloadAsync(), cancelled]);
}

/**
 * An iPhone cuts a download off soon after the app has left the front. One that the system runs itself
 * goes on, so such a one begins as the app is leaving, and counts if the first has not come through.
 * Begun a moment later, in the background, it would wait until the system likes: for a Wi-Fi, say.
 */
async function onIphone(url: string, place: File, options: DownloadTaskOptions): Promise<void> {
  // A new object each time: one that has been moved names its new place.
  const spare = () => new File(`${place.uri}.spare`);
  let task: DownloadTask | undefined;
  let finishing: Promise<unknown> | undefined;
  let hasLeft = false;
  const begin = () => {
    task = File.createDownloadTask(url, spare(), {
      ...options,
      onProgress: progress => hasLeft && options.onProgress?.(progress),
    });
    finishing = task.downloadAsync();
    finishing.catch(() => {});
  };
  const stopWatching = appActivity.subscribe(state => {
    hasLeft ||= state === 'background';
    if (state === 'inactive' && !task) begin();
    // The app was only covered for a moment, by the notifications or a question of the system.
    if (state === 'active' && !hasLeft) {
      task?.cancel();
      task = finishing = undefined;
    }
  });
  try {
    await File.downloadFileAsync(url, place, options);
  } catch (error) {
    if (!finishing) throw error;
    await finishing;
    await spare().move(place, { overwrite: true });
  } finally {
    stopWatching();
    task?.cancel();
    if (spare().exists) spare().delete();
  }
}
