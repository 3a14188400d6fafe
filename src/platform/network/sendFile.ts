import { File } from 'expo-file-system';
import { toFileUri } from '../storage/paths';
import { type FormWithFile, type SendFile, TransferError } from './sendFile.types';

export { TransferError } from './sendFile.types';

export const sendFile: SendFile = async (url, path, options) => {
  const { method, headers, timeout, signal, onProgress } = options;
  const control = new AbortController();
  const abort = () => control.abort();
  const timer = setTimeout(abort, timeout);
  signal?.addEventListener('abort', abort);
  if (signal?.aborted) abort();
  try {
    return await new File(toFileUri(path)).upload(url, {
      httpMethod: method,
      headers,
      signal: control.signal,
      onProgress: ({ bytesSent, totalBytes }) => {
        if (totalBytes > 0) onProgress?.(bytesSent / totalBytes);
      },
    });
  } catch {
    if (signal?.aborted) throw new TransferError('cancelled');
    throw new TransferError(control.signal.aborted ? 'timeout' : 'network');
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener('abort', abort);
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
