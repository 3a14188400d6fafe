import { files } from '../storage/files';

/** `files.show` for views much smaller than a photo. A phone decodes a picture at its view's size. */
export const showSmall: typeof files.show = path => files.show(path);
