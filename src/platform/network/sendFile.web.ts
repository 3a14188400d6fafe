import { blobOf } from '../storage/files.web';
import { type FormWithFile, type SendFile, TransferError } from './sendFile.types';
import { watchForSilence } from './silence';

export { TransferError } from './sendFile.types';

/** `fetch` tells nothing of an upload's progress. */
export const sendFile: SendFile = async (url, path, options) => {
  const { method, headers = {}, silence, signal, onProgress } = options;
  const body = await blobOf(path);
  if (signal?.aborted) throw new TransferError('cancelled');

  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    const watch = watchForSilence(silence, signal);
    watch.signal.addEventListener('abort', () => request.abort());
    request.open(method, url);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      watch.moved();
      if (lengthComputable && total > 0) onProgress?.(loaded / total);
    };
    request.onload = () => resolve({ status: request.status, body: request.responseText });
    request.onerror = () => reject(new TransferError('network'));
    request.onabort = () =>
      reject(new TransferError(watch.hasFallenSilent() ? 'timeout' : 'cancelled'));
    request.onloadend = watch.stop;
    request.send(body);
  });
};

export const formWithFile: FormWithFile = async (
  field,
  { uri, name, type },
  form = new FormData(),
) => {
  const file = await blobOf(uri);
  form.append(field, file.slice(0, file.size, type), name);
  return form;
};
