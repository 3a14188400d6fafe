/** Lets the in-memory file system of tests really upload and download. Import it for its effect. */
import { type DownloadTask, File } from 'expo-file-system';

File.downloadFileAsync = async (url, target, { headers, signal, onProgress } = {}) => {
  const reply = await fetch(url, { headers, signal });
  if (!reply.ok) throw new Error(`HTTP ${reply.status}`);
  const bytes = Uint8Array.from(new Uint8Array(await reply.arrayBuffer()));
  const file = new File(target.uri);
  await file.write(bytes);
  onProgress?.({ bytesWritten: bytes.length, totalBytes: bytes.length });
  return file;
};

File.createDownloadTask = (url, target, options) =>
  ({
    downloadAsync: () => File.downloadFileAsync(url, target, options),
    cancel() {},
  }) as unknown as DownloadTask;

File.prototype.upload = async function (url, { httpMethod, headers, signal, onProgress } = {}) {
  const body = Buffer.from(await this.bytes());
  const reply = await fetch(url, { method: httpMethod, headers, signal, body });
  onProgress?.({ bytesSent: body.length, totalBytes: body.length });
  return { status: reply.status, body: await reply.text(), headers: {} };
};
