const KINDS = {
  image: { types: /^image\//, extensions: 'jpg jpeg png gif svg webp bmp' },
  pdf: { types: /^application\/pdf$/, extensions: 'pdf' },
  word: {
    types: /^application\/(msword$|vnd\.openxmlformats-officedocument\.wordprocessingml)/,
    extensions: 'doc docx',
  },
  xls: {
    types: /^application\/vnd\.(ms-excel$|openxmlformats-officedocument\.spreadsheetml)/,
    extensions: 'xls xlsx',
  },
  ppt: {
    types: /^application\/vnd\.(ms-powerpoint$|openxmlformats-officedocument\.presentationml)/,
    extensions: 'ppt pptx',
  },
  zip: {
    types: /^application\/(zip|x-rar-compressed|x-7z-compressed|gzip|x-tar)$/,
    extensions: 'zip rar 7z gz tar',
  },
  txt: { types: /^text\/plain$/, extensions: 'txt md' },
  code: {
    types: /^(text\/|application\/(json|javascript|xml)$)/,
    extensions: 'html htm js ts json xml css py java c cpp h',
  },
  file: { types: undefined, extensions: 'vey' },
};

export type FileKind = keyof typeof KINDS | 'unknown';

const NAMES = Object.keys(KINDS) as (keyof typeof KINDS)[];

/** Which icon stands for a file: by its MIME type, else by its name. */
export function resolveIcon(mimeType = '', fileName = ''): FileKind {
  const extension = fileName.split('.').at(-1)?.toLowerCase() ?? '';
  return (
    NAMES.find(kind => KINDS[kind].types?.test(mimeType)) ??
    NAMES.find(kind => KINDS[kind].extensions.split(' ').includes(extension)) ??
    'unknown'
  );
}
