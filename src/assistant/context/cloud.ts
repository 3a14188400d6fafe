/** An open document's text, or what one of the cloud's lists shows. */
import { cloudDocumentApi as api, type CloudListParams } from '../../cloud/cloudDocumentApi';
import { parseUmoDocument } from '../../cloud/document/umo';
import type { NodeSource } from '../../cloud/queries';
import { asText, asTexts } from '../../core/read';
import type { AssistantRoute } from '../assistantRoute';
import type { AssistantContextData } from './input';
import {
  docHasRichContent,
  extractPlainTextFromDoc,
  normalizePlainText,
  truncatePlainText,
} from './plainText';

const DOCUMENT_LIMIT = 30_000;
const FILE_TEXT_LIMIT = 20_000;
const MANY = 100;
const FEW = 50;

export const buildCloudContext = async (route: AssistantRoute): Promise<AssistantContextData> => ({
  resourceId: route.resourceId,
  ...(await readPage(route)),
});

async function readPage({
  name,
  params,
  conversationName,
}: AssistantRoute): Promise<AssistantContextData> {
  const { nodeId, keyword } = asTexts(params, 'nodeId', 'keyword');
  const place = { spaceId: asText(params.spaceId), parentId: asText(params.parentId) ?? null };
  switch (name) {
    case 'CloudEditor':
      return { ...place, ...(await readDocument(nodeId)) };
    case 'CloudDocumentHome': {
      const [nodes, spaces] = await Promise.all([
        readNodes('recent', FEW).catch(none),
        readSpaces(),
      ]);
      return { nodes, spaces };
    }
    case 'CloudSpaceList': {
      const [spaces, bases] = await Promise.all([
        readSpaces(),
        api.getKnowledgeBases().catch(none),
      ]);
      const knowledgeBases = bases
        .slice(0, FEW)
        .map(({ id, name, spaceId }) => ({ id, name, spaceId }));
      return { spaces, knowledgeBases };
    }
    case 'CloudNodeList': {
      const source = SOURCE_OF_MODE.get(params.mode);
      const nodes = await (source ? readNodes(source, FEW) : readNodes('search', MANY, place));
      return { ...place, title: conversationName, nodes };
    }
    case 'CloudSearchResult':
      return {
        keyword,
        nodes: await (keyword ? readNodes('search', MANY, { keyword }) : readNodes('recent', MANY)),
      };
    case 'CloudRecycleBin':
      return { nodes: await readNodes('recycleBin', MANY).catch(none) };
    case 'CloudVersion':
      return { nodeId, versions: await readVersions(nodeId).catch(none) };
    case 'CloudFilePreview':
      return { nodeId, file: await readFile(nodeId).catch(() => null) };
    default:
      // What is shared with the user is listed from the recent ones.
      return { nodes: await readNodes('recent', MANY).catch(none) };
  }
}

const SOURCE_OF_MODE = new Map<unknown, NodeSource>([
  ['recent', 'recent'],
  ['favorites', 'favorites'],
  ['recycle', 'recycleBin'],
]);

const none = () => [];

async function readDocument(nodeId: string) {
  const { title, revision, contentJson, plainText } = await api.getContent(nodeId);
  const tree = parseUmoDocument(contentJson);
  const whole = normalizePlainText(plainText || extractPlainTextFromDoc(tree));
  const { text, truncated } = truncatePlainText(whole, DOCUMENT_LIMIT);
  return {
    activeFile: { nodeId, name: title, nodeType: 'DOCUMENT', relativePath: `${title}.vey` },
    document: {
      nodeId,
      title,
      revision,
      plainText: text,
      truncated,
      contentLength: whole.length,
      hasRichContent: docHasRichContent(tree),
    },
  };
}

async function readNodes(source: NodeSource, pageSize: number, params?: CloudListParams) {
  const { data } = await api[source]({ ...params, pageNo: 1, pageSize });
  return data.slice(0, MANY).map(({ id, name, nodeType, parentId, updatedAt }) => ({
    id,
    name,
    nodeType,
    parentId,
    updatedAt,
  }));
}

async function readSpaces() {
  const spaces = await api.getSpaces().catch(none);
  return spaces.slice(0, FEW).map(({ id, name, spaceType }) => ({ id, name, spaceType }));
}

async function readVersions(nodeId: string) {
  const versions = await api.getVersions(nodeId);
  return versions.slice(0, FEW).map(({ id, versionNo, versionName, createdAt }) => ({
    id,
    versionNo,
    versionName,
    createdAt,
  }));
}

async function readFile(nodeId: string) {
  const { fileName, mimeType, fileSize, previewType, textContent } =
    await api.getFilePreview(nodeId);
  return {
    nodeId,
    fileName,
    mimeType,
    fileSize,
    previewType,
    textContent: textContent?.slice(0, FILE_TEXT_LIMIT),
  };
}
