import { File } from 'expo-file-system';
import { toFileUri } from '../storage/paths';
import { type FormWithFile, type SendFile, TransferError } from './sendFile.types';
import { watchForSilence } from './silence';

export { TransferError } from './sendFile.types';

export const sendFile: SendFile = async (url, path, options) => {
  const { method, headers, silence, signal, onProgress } = options;
  const watch = watchForSilence(silence, signal);
  try {
    return await new File(toFileUri(path)).upload(url, {
      httpMethod: method,
      headers,
      signal: watch.signal,
      onProgress: ({ bytesSent, totalBytes }) => {
        watch.moved();
        if (totalBytes > 0) onProgress?.(bytesSent / totalBytes);
      },
    });
  } catch {
    if (signal?.aborted) throw new TransferError('cancelled');
    throw new TransferError(watch.hasFallenSilent() ? 'timeout' : 'network');
  } finally {
    watch.stop();
  }
};

export const formWithFile: FormWithFile = async (
  field,
  { uri, name, type },
  form = new FormData(),
) => {
  const told = { name: { value: name }, type: { value: type } };
  form.append(field, Object.defineProperties(new File(toFileUri(uri)), told));
  return form;
};
