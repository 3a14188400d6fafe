/** A node as a file message: a file by its address, a document as a file that is made of it. */
import type { RouteParams } from '../../core/navigation/routes';
import { asNumber } from '../../core/read';
import { UNKNOWN_TYPE } from '../../media/upload/mimeTypes';
import { uploadChatFile } from '../../media/upload/upload';
import { files } from '../../platform/storage/files';
import { safeFileName } from '../../platform/storage/paths';
import { cloudDocumentApi } from '../cloudDocumentApi';
import { DOCUMENT_EXTENSION, writeDocumentFile } from '../document/documentFile';
import type { CloudNode } from '../records';

/** What the picker of receivers is opened with. */
export async function prepareForward(node: CloudNode): Promise<RouteParams['ForwardMulti']> {
  const { url, ...extra } = await (node.nodeType === 'DOCUMENT' ? exported(node) : stored(node));
  const timestamp = Date.now();
  const id = `cloud-forward-${node.id}-${timestamp}`;
  return { mode: 'individual', messages: [{ id, type: 'file', content: url, timestamp, extra }] };
}

async function exported({ id, name }: CloudNode) {
  const { contentJson } = await cloudDocumentApi.getContent(id);
  const fileName = name + DOCUMENT_EXTENSION;
  const written = `${safeFileName(name)}_${Date.now()}${DOCUMENT_EXTENSION}`;
  const uri = `${files.temporaryDirectory}/${written}`;
  try {
    await files.writeText(uri, writeDocumentFile(contentJson));
    const { size: fileSize } = await files.stat(uri);
    const { url } = await uploadChatFile({ uri, name: fileName, type: UNKNOWN_TYPE });
    return { url, fileName, fileSize, mimeType: UNKNOWN_TYPE };
  } finally {
    files.remove(uri).catch(() => {});
  }
}

async function stored(node: CloudNode) {
  const file = await cloudDocumentApi.getFilePreview(node.id);
  if (!file.downloadUrl) throw new Error('the file has no address');
  return {
    url: file.downloadUrl,
    fileName: file.fileName ?? node.name,
    fileSize: asNumber(file.fileSize ?? node.fileSize) ?? 0,
    mimeType: file.mimeType ?? node.mimeType ?? UNKNOWN_TYPE,
  };
}
