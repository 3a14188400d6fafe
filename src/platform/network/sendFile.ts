import { File, UploadType } from 'expo-file-system';
import { files } from '../storage/files';
import { toFileUri } from '../storage/paths';
import { uuid } from '../system/crypto';
import { type FormWithFile, type SendFile, TransferError } from './sendFile.types';

export { TransferError } from './sendFile.types';

export const sendFile: SendFile = async (url, path, options) => {
  if (!options.form) return transfer(url, path, options);
  // The system calls the part as the file is called.
  const folder = `${files.temporaryDirectory}/${uuid()}`;
  const named = `${folder}/${options.form.fileName.replace(/[/\\?#%]|^\./g, '_')}`;
  try {
    await files.copy(path, named);
    return await transfer(url, named, options);
  } finally {
    await files.remove(folder);
  }
};

const transfer: SendFile = async (url, path, options) => {
  const { method, headers, form, timeout, signal, onProgress } = options;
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
      ...(form && {
        uploadType: UploadType.MULTIPART,
        fieldName: form.field,
        mimeType: form.mimeType,
        parameters: form.fields,
      }),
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
