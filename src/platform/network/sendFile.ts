/*
 * Uploads a file from the disk, or a form that is first written to the disk as one multipart body.
 * `sendForm` hands that body to `sendFile`, so both share the same watch for silence and the same
 * errors. What fails while the form is being written is passed on as it is, not as a
 * `TransferError`.
 */
import { File } from 'expo-file-system';
import { files } from '../storage/files';
import type { FileWriter } from '../storage/files.types';
import { toFileUri } from '../storage/paths';
import { uuid } from '../system/crypto';
import { type FileForm, type SendFile, type SendForm, TransferError } from './sendFile.types';
import { watchUpload } from './silence';

export { TransferError } from './sendFile.types';

export const sendFile: SendFile = async (url, path, options) => {
  const { method, headers, silence, signal, onProgress } = options;
  const watch = watchUpload(silence, signal);
  try {
    const reply = await new File(toFileUri(path)).upload(url, {
      httpMethod: method,
      headers,
      signal: watch.signal,
      onProgress: ({ bytesSent, totalBytes }) => {
        watch.moved();
        if (totalBytes > 0) onProgress?.(bytesSent / totalBytes);
      },
    });
    // The whole body may have gone long before the reply; the reply counts as movement for the
    // other uploads too.
    watch.moved();
    return reply;
  } catch {
    // The watch's signal aborts for a cancel and for silence alike, so the caller's own signal is
    // asked first.
    if (signal?.aborted) throw new TransferError('cancelled');
    throw new TransferError(watch.hasFallenSilent() ? 'timeout' : 'network');
  } finally {
    watch.stop();
  }
};

/**
 * The form is written to the disk and sent from there. The system's own way takes all files into
 * memory several times, and gives names beyond ASCII as "%E5%AD%A3".
 */
export const sendForm: SendForm = async (url, form, { headers, ...options }) => {
  // One id serves as both the boundary and the temporary file's name, so forms sent side by side
  // don't share a file.
  const boundary = uuid();
  const body = `${files.temporaryDirectory}/${boundary}`;
  const type = { 'Content-Type': `multipart/form-data; boundary=${boundary}` };
  try {
    const writer = await files.openWriter(body);
    // The writer is closed before the upload reads the file, and also when writing fails.
    await writeForm(writer, form, boundary).finally(writer.close);
    return await sendFile(url, body, { ...options, headers: { ...headers, ...type } });
  } finally {
    await files.remove(body);
  }
};

async function writeForm(writer: FileWriter, { fields }: FileForm, boundary: string) {
  const write = (text: string) => writer.write(new TextEncoder().encode(text));
  for (const [field, value] of fields) {
    await write(`--${boundary}\r\nContent-Disposition: form-data; name="${field}"`);
    if (typeof value === 'string') {
      await write(`\r\n\r\n${value}\r\n`);
      continue;
    }
    const { uri, name, type } = value;
    // As browsers do it.
    const fileName = name.replace(/["\r\n]/g, encodeURIComponent);
    await write(`; filename="${fileName}"\r\nContent-Type: ${type || ANY_TYPE}\r\n\r\n`);
    const { size } = await files.stat(uri);
    // Only one piece is in memory at a time. A file of 2.5 MiB is read at 0, 1 and 2 MiB; an empty
    // one still gets its headers and an empty body.
    for (let offset = 0; offset < size; offset += PIECE) {
      await writer.write(await files.readSlice(uri, offset, PIECE));
    }
    await write('\r\n');
  }
  await write(`--${boundary}--\r\n`);
}

const PIECE = 1024 * 1024;
const ANY_TYPE = 'application/octet-stream';
