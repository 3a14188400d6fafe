/** The database service and every data-access object. */

export {
  type FileCacheRecord,
  type FriendRow,
  type GroupMemberRow,
  type GroupRow,
  type MessageRow,
  type SessionRow,
  TABLES,
  type UserInfoRow,
} from './database/schema';
export { sqliteService } from './database/sqliteService';
export { DownloadStatus, FileCacheType, fileCacheDAO } from './fileCache/fileCacheDAO';
export { messageDAO } from './messages/messageDAO';
export { type MessageOutboxDAO, messageOutboxDAO } from './messages/messageOutboxDAO';
export { MessageLocalStatus } from './messages/messageRows';
export type { NewMessage } from './messages/storeMessages';
export { customerDAO } from './people/customerDAO';
export { friendDAO } from './people/friendDAO';
export { groupDAO } from './people/groupDAO';
export { userDAO } from './people/userDAO';
export { sessionDAO } from './sessions/sessionDAO';
export { syncDAO } from './sync/syncDAO';
