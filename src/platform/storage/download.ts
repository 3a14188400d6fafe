import { type DownloadTask, type DownloadTaskOptions, File } from 'expo-file-system';
import { Platform } from 'react-native';
import { appActivity } from '../system/activity';

/**
 * An iPhone cuts a download off soon after the app has left the front. One that the system runs itself
 * goes on, so such a one begins then, and counts if the first has not come through.
 */
export async function download(
  url: string,
  place: File,
  options: DownloadTaskOptions,
): Promise<void> {
  // A new object each time: one that has been moved names its new place.
  const spare = () => new File(`${place.uri}.spare`);
  let task: DownloadTask | undefined;
  let finishing: Promise<unknown> | undefined;
  const stopWatching = appActivity.subscribe(state => {
    if (Platform.OS !== 'ios' || state !== 'background' || task) return;
    task = File.createDownloadTask(url, spare(), options);
    finishing = task.downloadAsync();
    finishing.catch(() => {});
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
