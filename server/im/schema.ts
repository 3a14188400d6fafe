/**
 * What the messaging side remembers. Messages, conversations and changes are ordered by numbers of 19
 * digits, kept as integers: queries hand them out as text (`CAST`) or as JSON (`json_object`), since a
 * double would round them. All other ids are texts.
 */
export const SCHEMA = `
CREATE TABLE IF NOT EXISTS im_message (
  /** Id and place in the order at once. */
  seq INTEGER PRIMARY KEY,
  /** The group's id, or both user ids joined by "-". */
  conversation TEXT NOT NULL,
  fingerprint TEXT NOT NULL UNIQUE,
  sender TEXT NOT NULL,
  receiver TEXT NOT NULL,
  group_id TEXT,
  kind INTEGER NOT NULL,
  content TEXT NOT NULL,
  ext TEXT,
  sent_at INTEGER NOT NULL,
  recalled INTEGER NOT NULL DEFAULT 0
);
CREATE INDEX IF NOT EXISTS im_message_conversation ON im_message (conversation);
/** Cards of schedules and meetings. */
CREATE INDEX IF NOT EXISTS im_message_event ON im_message (ext ->> '$.eventId')
  WHERE kind = 6 AND json_valid(ext);

/** Own messages that a person deleted: the others keep them. */
CREATE TABLE IF NOT EXISTS im_deleted_message (
  user_id TEXT NOT NULL,
  seq INTEGER NOT NULL,
  PRIMARY KEY (user_id, seq)
) WITHOUT ROWID;

CREATE TABLE IF NOT EXISTS im_conversation (
  id INTEGER PRIMARY KEY,
  user_id TEXT NOT NULL,
  conversation TEXT NOT NULL,
  friend_id TEXT,
  group_id TEXT,
  last_seq INTEGER,
  updated_at INTEGER NOT NULL,
  unread INTEGER NOT NULL DEFAULT 0,
  read_seq INTEGER NOT NULL DEFAULT 0,
  top INTEGER NOT NULL DEFAULT 0,
  mute INTEGER NOT NULL DEFAULT 0,
  pref_version INTEGER NOT NULL DEFAULT 0,
  visible INTEGER NOT NULL DEFAULT 1,
  /** Its place among the user's changes: only the newest state of a conversation is worth telling. */
  change_seq INTEGER NOT NULL,
  UNIQUE (user_id, conversation)
);
CREATE INDEX IF NOT EXISTS im_conversation_change ON im_conversation (user_id, change_seq);

/** Each user's changes in order, beside those of im_conversation. */
CREATE TABLE IF NOT EXISTS im_change (
  user_id TEXT NOT NULL,
  seq INTEGER NOT NULL,
  event TEXT NOT NULL,
  /** The message or the conversation row that changed. */
  entity INTEGER NOT NULL,
  PRIMARY KEY (user_id, seq)
) WITHOUT ROWID;

/** Up to here changes are forgotten: who stands further back starts again from a snapshot. */
CREATE TABLE IF NOT EXISTS im_forgotten (
  user_id TEXT PRIMARY KEY,
  seq INTEGER NOT NULL
) WITHOUT ROWID;

/** Phones that have signed in, and what they have not acknowledged yet. */
CREATE TABLE IF NOT EXISTS im_login (
  user_id TEXT NOT NULL,
  login_id TEXT NOT NULL,
  PRIMARY KEY (user_id, login_id)
) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS im_push (
  login_id TEXT NOT NULL,
  id TEXT NOT NULL,
  typeu INTEGER NOT NULL,
  content TEXT NOT NULL,
  expires_at INTEGER NOT NULL,
  PRIMARY KEY (login_id, id)
) WITHOUT ROWID;

/** Commands that were carried out, by the name that their repetitions carry. */
CREATE TABLE IF NOT EXISTS im_done (name TEXT PRIMARY KEY) WITHOUT ROWID;
`;
