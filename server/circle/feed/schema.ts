/** Ids have the same length and rise with time, so that they also give the order. */
export const SCHEMA = `
CREATE TABLE IF NOT EXISTS circle_post (
  id TEXT PRIMARY KEY,
  author TEXT NOT NULL,
  post TEXT NOT NULL
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS circle_post_author ON circle_post (author, id);

CREATE TABLE IF NOT EXISTS circle_like (
  post_id TEXT NOT NULL,
  user_id TEXT NOT NULL,
  UNIQUE (post_id, user_id)
);

CREATE TABLE IF NOT EXISTS circle_comment (
  id TEXT PRIMARY KEY,
  post_id TEXT NOT NULL,
  user_id TEXT NOT NULL,
  answered_user TEXT,
  /** Null once it is deleted. */
  content TEXT
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS circle_comment_post ON circle_comment (post_id, id);

CREATE TABLE IF NOT EXISTS circle_notification (
  id TEXT PRIMARY KEY,
  user_id TEXT NOT NULL,
  type TEXT NOT NULL,
  actor TEXT NOT NULL,
  post_id TEXT NOT NULL,
  comment_id TEXT,
  created_at INTEGER NOT NULL,
  is_read INTEGER NOT NULL DEFAULT 0
) WITHOUT ROWID;
CREATE INDEX IF NOT EXISTS circle_notification_user ON circle_notification (user_id, id);
`;
