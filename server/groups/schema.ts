export const SCHEMA = `
CREATE TABLE IF NOT EXISTS im_group (
  id TEXT PRIMARY KEY,
  name TEXT NOT NULL,
  owner TEXT NOT NULL,
  announcement TEXT NOT NULL DEFAULT '',
  avatar TEXT NOT NULL DEFAULT '',
  is_public INTEGER NOT NULL DEFAULT 0,
  approval INTEGER NOT NULL DEFAULT 0,
  allow_invites INTEGER NOT NULL DEFAULT 1,
  forbidden INTEGER NOT NULL DEFAULT 0,
  max_users INTEGER NOT NULL DEFAULT 500,
  /** Kept for the conversations that remain. */
  dissolved INTEGER NOT NULL DEFAULT 0,
  created_at INTEGER NOT NULL,
  updated_at INTEGER NOT NULL
) WITHOUT ROWID;

CREATE TABLE IF NOT EXISTS im_member (
  group_id TEXT NOT NULL,
  user_id TEXT NOT NULL,
  id TEXT NOT NULL,
  administrator INTEGER NOT NULL DEFAULT 0,
  remark_name TEXT NOT NULL DEFAULT '',
  invited_by TEXT NOT NULL DEFAULT '',
  joined_at INTEGER NOT NULL,
  muted_until INTEGER NOT NULL DEFAULT 0,
  PRIMARY KEY (group_id, user_id)
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS im_member_user ON im_member (user_id);

/** The mutes of those who have left: each holds again when they come back. */
CREATE TABLE IF NOT EXISTS im_absent_mute (
  group_id TEXT NOT NULL,
  user_id TEXT NOT NULL,
  muted_until INTEGER NOT NULL,
  PRIMARY KEY (group_id, user_id)
) WITHOUT ROWID;

/** Each time that somebody was in a group, between two places in the order of messages. */
CREATE TABLE IF NOT EXISTS im_stay (
  group_id TEXT NOT NULL,
  user_id TEXT NOT NULL,
  from_seq INTEGER NOT NULL,
  until_seq INTEGER,
  expelled INTEGER NOT NULL DEFAULT 0,
  PRIMARY KEY (group_id, user_id, from_seq)
) WITHOUT ROWID;

/** Who has shown a group's code. Leaving the group ends that. */
CREATE TABLE IF NOT EXISTS im_code_holder (
  group_id TEXT NOT NULL,
  user_id TEXT NOT NULL,
  PRIMARY KEY (group_id, user_id)
) WITHOUT ROWID;

CREATE TABLE IF NOT EXISTS im_join_request (
  group_id TEXT NOT NULL,
  user_id TEXT NOT NULL,
  reason TEXT NOT NULL,
  created_at INTEGER NOT NULL,
  PRIMARY KEY (group_id, user_id)
) WITHOUT ROWID;
`;

/**
 * In SQL, of the message `m`: it is of no group, or was said while this person was a member. The last
 * stay that had begun says so.
 */
export const wasPresent = (userId: string) =>
  `(m.group_id IS NULL OR (
     SELECT s.until_seq IS NULL OR m.seq < s.until_seq FROM im_stay s
     WHERE s.group_id = m.group_id AND s.user_id = ${userId} AND s.from_seq < m.seq
     ORDER BY s.from_seq DESC LIMIT 1))`;
