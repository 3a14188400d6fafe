/** The database service and every data-access object. */
export { customerDAO } from './customerDAO';
export { DownloadStatus, FileCacheType, fileCacheDAO } from './fileCacheDAO';
export { friendDAO } from './friendDAO';
export { groupDAO } from './groupDAO';
export { messageDAO, type NewMessage } from './messageDAO';
export { type MessageOutboxDAO, messageOutboxDAO } from './messageOutboxDAO';
export { MessageLocalStatus } from './messageRows';
export {
  type FileCacheRecord,
  type FriendRow,
  type GroupMemberRow,
  type GroupRow,
  type MessageRow,
  type ReminderRow,
  type SessionRow,
  TABLES,
  type UserInfoRow,
} from './schema';
export { type ConversationKey, type LastMessage, sessionDAO } from './sessionDAO';
export { sqliteService } from './sqliteService';
export { syncDAO } from './syncDAO';
export { userDAO } from './userDAO';
