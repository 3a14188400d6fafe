import { readFile } from 'node:fs/promises';
import { brokenLimitOf, LARGEST_UPLOAD } from '../../src/cloud/files/limits';
import { getMediaKind } from '../../src/media/filePreview/mediaKind';
import { UNKNOWN_TYPE } from '../../src/media/upload/mimeTypes';
import type { Api, Context } from '../context';
import { objectsOf } from '../objects/objects';
import { formOf, Refusal, success } from '../replies';
import { marksOf } from './marks';
import { notFound, rightsOf } from './rights';
import { readName, showNode, treeOf } from './tree';

/** Bytes: for the form around the files, and the largest text that comes with its preview. */
const MB = 1024 * 1024;

export function addFileRoutes(api: Api, context: Context): void {
  const rights = rightsOf(context);
  const objects = objectsOf(context);
  const { recent } = marksOf(context);

  api.post('/cloud-doc/files/upload', async request => {
    const caller = rights.callerOf(request);
    const form = await formOf(request, {
      bytes: LARGEST_UPLOAD + MB,
      refusal: '单次上传总大小不能超过500MB',
    });
    const parts = [form.files].flat().filter(part => typeof part === 'object');
    const broken = parts.length === 0 ? '请选择要上传的文件' : brokenLimitOf(parts);
    if (broken) throw new Refusal('000400', broken);
    rights.place(caller, form, 'EDIT');
    const uploads = await Promise.all(
      parts.map(async part => {
        const name = readName(part.name.replace(/[/\\]/g, '_'));
        const mimeType = part.type || UNKNOWN_TYPE;
        return { name, file: { url: await objects.take(part, name), mimeType, size: part.size } };
      }),
    );
    // Once more: the folder may have been deleted meanwhile.
    const place = rights.place(caller, form, 'EDIT');
    const nodes = context.changes.run(() =>
      uploads.map(({ name, file }) => {
        const node = treeOf(context).createNode(caller, { ...place, nodeType: 'FILE', name, file });
        recent.add(caller.userId, node.id);
        return node;
      }),
    );
    return success(nodes.map(showNode));
  });

  api.get('/cloud-doc/files/:id/preview', async request => {
    const caller = rights.callerOf(request);
    const { id, name, file } = rights.node(caller, request.req.param('id'), 'READ');
    if (!file) throw notFound();
    recent.add(caller.userId, id);
    const { url, mimeType, size } = file;
    const text = mimeType.startsWith('text/') && size <= MB ? objects.fileAt(url) : undefined;
    return success({
      nodeId: id,
      fileName: name,
      mimeType,
      fileSize: size,
      // Under the address that this phone knows the service by.
      downloadUrl: new URL(new URL(url).pathname, request.req.url).href,
      previewType: getMediaKind(mimeType, name)?.toUpperCase() ?? (text ? 'TEXT' : 'DOWNLOAD'),
      textContent: text && (await readFile(text, 'utf8')),
    });
  });
}
