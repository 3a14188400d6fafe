export const SCHEMA = `
CREATE TABLE IF NOT EXISTS im_friend (
  id TEXT NOT NULL,
  user_id TEXT NOT NULL,
  friend_id TEXT NOT NULL,
  remark TEXT NOT NULL DEFAULT '',
  star INTEGER NOT NULL DEFAULT 0,
  /** 0 friend, 1 friend and customer, 2 customer only. */
  customer_status INTEGER NOT NULL DEFAULT 0,
  tenant_id TEXT,
  created_at INTEGER NOT NULL,
  PRIMARY KEY (user_id, friend_id)
) WITHOUT ROWID;

CREATE TABLE IF NOT EXISTS im_friend_application (
  id TEXT PRIMARY KEY,
  applicant TEXT NOT NULL,
  receiver TEXT NOT NULL,
  message TEXT NOT NULL,
  status INTEGER NOT NULL,
  customer_status INTEGER NOT NULL,
  tenant_id TEXT,
  created_at INTEGER NOT NULL,
  UNIQUE (receiver, applicant)
);

/** For a database from before becoming friends settled them. */
UPDATE im_friend_application SET status = 1 WHERE status = 0 AND tenant_id IS NULL AND EXISTS (
  SELECT 1 FROM im_friend WHERE user_id = receiver AND friend_id = applicant);

CREATE TABLE IF NOT EXISTS im_blocked (
  user_id TEXT NOT NULL,
  blocked_id TEXT NOT NULL,
  PRIMARY KEY (user_id, blocked_id)
) WITHOUT ROWID;
`;
