import { files } from './files';

/** How iOS names the folder of an app. */
const ID = /(?<=\/Containers\/Data\/Application\/)[^/]+/;
const [currentId] = ID.exec(files.documentDirectory) ?? [];

/**
 * Where a file of the app lies today, whose path was stored earlier. With each update of the app iOS
 * gives its folder another name and moves the files along, so whoever reads a stored path asks here.
 */
export const currentPath = (stored: string): string =>
  currentId ? stored.replace(ID, currentId) : stored;
