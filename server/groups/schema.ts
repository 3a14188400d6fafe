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

CREATE TABLE IF NOT EXISTS im_join_request (
  group_id TEXT NOT NULL,
  user_id TEXT NOT NULL,
  reason TEXT NOT NULL,
  created_at INTEGER NOT NULL,
  PRIMARY KEY (group_id, user_id)
) WITHOUT ROWID;
`;
