/** The ".vey" file in which a document travels through chats: its tree as indented JSON. */
import { asUmoDocument, parseUmoDocument, sanitizeUmoContent } from './umo';

export const DOCUMENT_EXTENSION = '.vey';

export const writeDocumentFile = (contentJson: string) =>
  `${JSON.stringify(JSON.parse(contentJson), null, 2)}\n`;

/** Without what the editor can't show; nothing for a file that is no document. */
export const readDocumentFile = (text: string) =>
  asUmoDocument(sanitizeUmoContent(parseUmoDocument(text)));

export const titleOfDocumentFile = (fileName = '') => fileName.replace(/\.vey$/, '') || '文档预览';
