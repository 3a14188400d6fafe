/**
 * The files of the browser's database, which the library's worker takes in place of its own. There a
 * refused write would break off SQLite in the middle of a statement: it then never ends that one, and
 * stores nothing any more, however much room there is later.
 */
import { AccessHandlePoolVFS } from '../../../node_modules/expo-sqlite/web/wa-sqlite/AccessHandlePoolVFS.js';
import { SQLITE_FULL } from '../../../node_modules/expo-sqlite/web/wa-sqlite/sqlite-constants.js';

const { jWrite } = AccessHandlePoolVFS.prototype;

AccessHandlePoolVFS.prototype.jWrite = function (...write) {
  try {
    return jWrite.apply(this, write);
  } catch {
    return SQLITE_FULL;
  }
};

export { AccessHandlePoolVFS };
