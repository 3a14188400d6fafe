/*
 * Sends a file's blob or a form through one `XMLHttpRequest`. Both exports gather their blobs
 * first, so a blob that can't be read rejects before any request starts. `send` then ties the
 * request to a watch, whose signal aborts it.
 */
import { blobOf } from '../storage/files.web';
import { type SendFile, type SendForm, TransferError } from './sendFile.types';
import { watchUpload } from './silence';

export { TransferError } from './sendFile.types';

export const sendFile: SendFile = async (url, path, options) =>
  send(url, await blobOf(path), options);

export const sendForm: SendForm = async (url, { fields }, options) => {
  const form = new FormData();
  for (const [name, value] of fields) {
    if (typeof value === 'string') {
      form.append(name, value);
    } else {
      const file = await blobOf(value.uri);
      // The slice copies no part away: it spans the whole blob and only gives it the field's type.
      form.append(name, file.slice(0, file.size, value.type), value.name);
    }
  }
  return send(url, form, options);
};

/** `fetch` tells nothing of an upload's progress. */
function send(
  url: string,
  body: Blob | FormData,
  { method, headers = {}, silence, signal, onProgress }: Parameters<SendFile>[2],
): ReturnType<SendFile> {
  // A signal that is already aborted would abort the watch before `send` listens to it, and the
  // request would go out all the same.
  if (signal?.aborted) return Promise.reject(new TransferError('cancelled'));
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    const watch = watchUpload(silence, signal);
    watch.signal.addEventListener('abort', () => request.abort());
    request.open(method, url);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      watch.moved();
      if (lengthComputable && total > 0) onProgress?.(loaded / total);
    };
    request.onload = () => {
      watch.moved();
      resolve({ status: request.status, body: request.responseText });
    };
    request.onerror = () => reject(new TransferError('network'));
    // Silence and a cancel both end in `abort()`; the watch knows which it was.
    request.onabort = () =>
      reject(new TransferError(watch.hasFallenSilent() ? 'timeout' : 'cancelled'));
    // This follows load, error and abort alike, so the timer and the place among the uploads are
    // given up in each case.
    request.onloadend = watch.stop;
    request.send(body);
  });
}
