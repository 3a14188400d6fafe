/** MIME types by file name. */

const IMAGE_TYPES = new Map([
  ['.png', 'image/png'],
  ['.jpg', 'image/jpeg'],
  ['.gif', 'image/gif'],
  ['.webp', 'image/webp'],
  ['.bmp', 'image/bmp'],
]);

const VIDEO_TYPES = new Map([
  ['.mov', 'video/quicktime'],
  ['.m4v', 'video/x-m4v'],
  ['.3gp', 'video/3gpp'],
]);

/** As the storage has always been told, also where registries say otherwise. */
const STORED_TYPES = {
  'application/x-bmp': ['.bmp'],
  'image/gif': ['.gif'],
  'image/jpeg': ['.jpeg', '.jpg'],
  'image/png': ['.png'],
  'text/html': ['.html'],
  'text/plain': ['.txt'],
  'text/markdown': ['.md', '.markdown'],
  'application/json': ['.json'],
  'application/vnd.visio': ['.vsd'],
  'application/vnd.ms-powerpoint': ['.pptx', '.ppt'],
  'application/msword': ['.docx', '.doc'],
  'application/vnd.ms-excel': ['.xla', '.xlc', '.xlm', '.xls', '.xlt', '.xlw'],
  'text/xml': ['.xml'],
  'application/pdf': ['.pdf'],
  'application/zip': ['.zip'],
  'application/x-tar': ['.tar'],
  'video/avi': ['.avi'],
  'video/mp4': ['.mp4'],
  'audio/mpeg': ['.mp3'],
  'audio/mp2': ['.mp2'],
};

export const UNKNOWN_TYPE = 'application/octet-stream';

const OFFICE = 'application/vnd.openxmlformats-officedocument';

const TYPES_FOR_APPS = new Map([
  ...IMAGE_TYPES,
  ...VIDEO_TYPES,
  ['.csv', 'text/csv'],
  ['.docx', `${OFFICE}.wordprocessingml.document`],
  ['.pptx', `${OFFICE}.presentationml.presentation`],
  ['.xlsx', `${OFFICE}.spreadsheetml.sheet`],
  ['.epub', 'application/epub+zip'],
  ['.rar', 'application/x-rar-compressed'],
  ['.7z', 'application/x-7z-compressed'],
  ...['.aac', '.amr', '.flac', '.m4a', '.ogg', '.wav'].map(sound => [sound, 'audio/*'] as const),
]);

/** Android finds by it which apps open a file. */
export const typeForApps = (name: string) =>
  TYPES_FOR_APPS.get(extensionOf(name)) ?? storedTypeOf(extensionOf(name));

/** With its dot, in lower case. Only letters and digits count: it becomes part of an address. */
export const extensionOf = (name: string) =>
  /\.[a-z0-9]{1,16}$/.exec(name.toLowerCase())?.[0] ?? '';

export const resolveImageMime = (name: string) =>
  IMAGE_TYPES.get(extensionOf(name)) ?? 'image/jpeg';

export const resolveVideoMime = (name: string) => VIDEO_TYPES.get(extensionOf(name)) ?? 'video/mp4';

export const imageExtensionOf = (type: string) =>
  [...IMAGE_TYPES].find(([, known]) => known === type.toLowerCase())?.[0];

export const storedTypeOf = (extension: string) =>
  Object.entries(STORED_TYPES).find(([, extensions]) => extensions.includes(extension))?.[0] ??
  UNKNOWN_TYPE;
