/**
 * The database as data: this one list drives the creation of tables, the repair of files from older
 * versions, the reads and the row types. A new column is one new line, at the end of its table.
 */

export const DATABASE_NAME = 'Veyapp.db';
export const SCHEMA_VERSION = '7';

/** ID is an integer of up to 19 digits, too long for a number: rows carry it as decimal text. */
type Declaration = `${'TEXT' | 'INTEGER' | 'ID'}${string}`;

interface Table {
  columns: Record<string, Declaration>;
  /** Columns that are declared otherwise when a table that stands gets them: for the sake of its rows. */
  added?: Record<string, Declaration>;
  /** Columns that are the key, or unique, only together. */
  constraint?: string;
  indexes?: Record<string, string>;
}

const schema = {
  config: {
    columns: { key: 'TEXT PRIMARY KEY', value: 'TEXT NOT NULL' },
  },

  /** Conversation commands that wait for their acknowledgement. */
  sync_outbox: {
    columns: {
      id: 'TEXT PRIMARY KEY',
      typeu: 'INTEGER NOT NULL',
      payload: 'TEXT NOT NULL',
      created_at: 'INTEGER NOT NULL',
      /** Of a deletion: the sequence of the newest message that this device had of the conversation. */
      last_message: 'TEXT',
    },
  },

  /** Pieces of records that arrive over several pages. */
  sync_snapshot_chunk: {
    columns: {
      entity_type: 'TEXT NOT NULL',
      entity_key: 'TEXT NOT NULL',
      chunk_index: 'INTEGER NOT NULL',
      chunk_count: 'INTEGER NOT NULL',
      /** As a JSON text: a piece may end between the halves of an emoji, which no plain text keeps. */
      data: 'TEXT NOT NULL',
    },
    constraint: 'PRIMARY KEY (entity_type, entity_key, chunk_index)',
  },

  /** Packets that wait for their acknowledgement. */
  message_outbox: {
    columns: {
      finger_print: 'TEXT PRIMARY KEY',
      protocol_json: 'TEXT NOT NULL',
      created_at: 'INTEGER NOT NULL',
      attempt_count: 'INTEGER NOT NULL DEFAULT 0',
      last_attempt_at: 'INTEGER',
    },
  },

  /** One row for each conversation and signed-in user. */
  session: {
    columns: {
      id: 'ID PRIMARY KEY',
      user_id: 'TEXT NOT NULL',
      friend_id: 'TEXT',
      group_id: 'ID',
      type: 'INTEGER NOT NULL DEFAULT 0',
      content: "TEXT DEFAULT ''",
      msg_type: 'INTEGER NOT NULL DEFAULT 0',
      unread_num: 'INTEGER NOT NULL DEFAULT 0',
      updated_at: 'TEXT',
      status: 'INTEGER NOT NULL DEFAULT 1',
      msg_seq: "TEXT DEFAULT '0'",
      remark: 'TEXT',
      nickname: "TEXT NOT NULL DEFAULT ''",
      avatar: "TEXT NOT NULL DEFAULT ''",
      sorts: 'INTEGER DEFAULT 0',
      pending: 'INTEGER NOT NULL DEFAULT 0',
      tip: 'INTEGER NOT NULL DEFAULT 0',
      mute: 'INTEGER NOT NULL DEFAULT 0',
      draft: 'TEXT',
      extra: 'TEXT',
      is_top: 'INTEGER NOT NULL DEFAULT 0',
      read_msg_seq: "TEXT NOT NULL DEFAULT '0'",
      pref_version: "TEXT NOT NULL DEFAULT '0'",
      /** 1 while the user wants it to count as unread, whatever the server says. */
      marked_unread: 'INTEGER NOT NULL DEFAULT 0',
    },
    indexes: { idx_session_user: '(user_id)', idx_session_time: '(updated_at DESC)' },
  },

  im_message_send: {
    columns: {
      id: 'ID PRIMARY KEY',
      msg_from: 'TEXT NOT NULL',
      msg_to: 'TEXT NOT NULL',
      group_id: 'ID',
      cmd_id: 'ID',
      msg_seq: "TEXT DEFAULT '0'",
      msg_content: 'TEXT',
      send_time: 'TEXT NOT NULL',
      msg_type: 'INTEGER NOT NULL DEFAULT 0',
      finger_print: 'TEXT NOT NULL UNIQUE',
      ext: 'TEXT',
      combine_id: 'TEXT',
      server_id: 'TEXT',
      local_status: 'INTEGER NOT NULL DEFAULT 0',
      is_recall: 'INTEGER NOT NULL DEFAULT 0',
      /** 1 while `msg_seq` is a time of this device, not yet a sequence of the server. */
      seq_local: 'INTEGER NOT NULL DEFAULT 0',
      /**
       * Of a group's message: the accounts of this device that the server gave it to, each between
       * blanks. A group's past is not for everybody who comes into it.
       */
      readers: 'TEXT',
    },
    // Before there was a status, only what had been sent or received was stored.
    added: { local_status: 'INTEGER NOT NULL DEFAULT 1' },
    indexes: {
      idx_msg_combine_time: '(combine_id, send_time DESC)',
      idx_msg_group_id: '(group_id, send_time DESC)',
      /** A search of everything begins with the latest. */
      idx_msg_time: '(send_time)',
      /** A search looks for files beside messages, and should not read all messages twice. */
      idx_msg_files: '(send_time) WHERE msg_type = 7',
      idx_msg_combine_seq:
        '(combine_id, LENGTH(msg_seq), msg_seq) WHERE group_id IS NULL AND seq_local = 0',
      idx_msg_group_seq:
        '(group_id, LENGTH(msg_seq), msg_seq) WHERE group_id IS NOT NULL AND seq_local = 0',
    },
  },

  /** Conversations whose stored messages may have holes. */
  history_gap: {
    columns: {
      /** The group's id, or the `combine_id`. */
      conversation: 'TEXT PRIMARY KEY',
      /** From this sequence on nothing is missing. Null: anything may be. */
      below: 'TEXT',
    },
  },

  /** Fingerprints of messages that were deleted here: they are never stored again. */
  deleted_message: {
    columns: {
      finger_print: 'TEXT PRIMARY KEY',
      deleted_at: 'INTEGER NOT NULL',
      /** Who deleted it, and alone does without it. Nobody: it is gone for every account. */
      user_id: 'TEXT',
      /** By which the server names the last message of a conversation. */
      msg_seq: 'TEXT',
    },
    indexes: { idx_deleted_seq: '(msg_seq)' },
  },

  /** Friends and customers of each signed-in user. */
  friend: {
    columns: {
      id: 'INTEGER PRIMARY KEY',
      user_id: 'TEXT NOT NULL',
      friend_id: 'TEXT NOT NULL',
      name: 'TEXT',
      nickname: 'TEXT',
      avatar: 'TEXT',
      phone: 'TEXT',
      signature: 'TEXT',
      message: 'TEXT',
      remark: 'TEXT',
      description: 'TEXT',
      status: 'INTEGER NOT NULL DEFAULT 1',
      in_black_list: 'INTEGER NOT NULL DEFAULT 0',
      star_mark: 'INTEGER DEFAULT 0',
      deleted: 'INTEGER NOT NULL DEFAULT 0',
      relate_id: 'INTEGER DEFAULT 0',
      created_at: 'TEXT',
      updated_at: 'TEXT',
      customer_status: 'INTEGER NOT NULL DEFAULT 0',
      tenant_id: 'ID',
      role_id: 'INTEGER',
    },
    indexes: { idx_friend_user_id: '(user_id)', idx_friend_friend_id: '(friend_id)' },
  },

  /** Profiles of the people who signed in here. */
  user_info: {
    columns: {
      id: 'TEXT PRIMARY KEY',
      name: 'TEXT',
      nickname: 'TEXT',
      avatar: 'TEXT',
      phone: 'TEXT',
      email: 'TEXT',
      username: 'TEXT',
      account: 'TEXT',
      status: 'INTEGER DEFAULT 1',
      extra: 'TEXT',
      update_time: 'INTEGER NOT NULL',
    },
    indexes: { idx_user_username: '(username)' },
  },

  file_cache: {
    columns: {
      id: 'INTEGER PRIMARY KEY AUTOINCREMENT',
      url: 'TEXT NOT NULL UNIQUE',
      local_path: 'TEXT',
      thumb_path: 'TEXT',
      file_type: 'INTEGER NOT NULL DEFAULT 0',
      file_size: 'INTEGER NOT NULL DEFAULT 0',
      download_status: 'INTEGER NOT NULL DEFAULT 0',
      created_at: 'INTEGER',
      last_accessed: 'INTEGER',
      extra: 'TEXT',
    },
    indexes: { idx_file_cache_url: '(url)', idx_file_cache_access: '(last_accessed)' },
  },

  im_group: {
    columns: {
      id: 'ID PRIMARY KEY',
      group_name: 'TEXT',
      owner: 'TEXT',
      announcement: 'TEXT',
      is_public: 'INTEGER DEFAULT 0',
      approval: 'INTEGER DEFAULT 0',
      allow_invites: 'INTEGER DEFAULT 1',
      forbidden: 'INTEGER DEFAULT 0',
      member_count: 'INTEGER DEFAULT 0',
      max_users: 'INTEGER DEFAULT 500',
      avatar: 'TEXT',
      created_at: 'TEXT',
      updated_at: 'TEXT',
      create_user: 'TEXT',
      create_time: 'TEXT',
      deleted: 'INTEGER DEFAULT 0',
      organization_id: 'ID DEFAULT 0',
      inside: 'INTEGER DEFAULT 0',
      invite_permission: 'INTEGER DEFAULT 0',
    },
  },

  im_group_users: {
    columns: {
      id: 'ID PRIMARY KEY',
      group_id: 'ID NOT NULL',
      user_id: 'TEXT NOT NULL',
      status: 'INTEGER DEFAULT 1',
      administrator: 'INTEGER DEFAULT 0',
      remark_name: 'TEXT',
      invited: 'TEXT',
      reason: 'TEXT',
      created_at: 'TEXT',
    },
    constraint: 'UNIQUE (group_id, user_id)',
    indexes: { idx_group_users_group: '(group_id)', idx_group_users_user: '(user_id)' },
  },

  /** Reminders of single messages. */
  reminders: {
    columns: {
      id: 'INTEGER PRIMARY KEY AUTOINCREMENT',
      user_id: 'TEXT NOT NULL',
      reminder_key: 'TEXT NOT NULL UNIQUE',
      message_id: 'TEXT NOT NULL',
      conversation_id: 'TEXT NOT NULL',
      conversation_name: 'TEXT NOT NULL',
      conversation_avatar: 'TEXT',
      sender_name: 'TEXT',
      is_group: 'INTEGER NOT NULL DEFAULT 0',
      content: 'TEXT NOT NULL',
      remind_at: 'INTEGER NOT NULL',
      created_at: 'INTEGER NOT NULL',
      status: "TEXT NOT NULL DEFAULT 'PENDING'",
      sending_at: 'INTEGER',
      sent_at: 'INTEGER',
      retry_count: 'INTEGER NOT NULL DEFAULT 0',
      last_error: 'TEXT',
    },
    constraint: 'UNIQUE (user_id, message_id, remind_at)',
    indexes: { idx_reminder_due: '(user_id, status, remind_at)' },
  },
} as const satisfies Record<string, Table>;

export type TableName = keyof typeof schema;

export const SCHEMA: Readonly<Record<TableName, Table>> = schema;

export const TABLES = {
  CONFIG: 'config',
  SESSION: 'session',
  MESSAGE: 'im_message_send',
  FRIEND: 'friend',
  USER: 'user_info',
  IM_GROUP: 'im_group',
  IM_GROUP_USERS: 'im_group_users',
  FILE_CACHE: 'file_cache',
  REMINDER: 'reminders',
  SYNC_OUTBOX: 'sync_outbox',
  SYNC_SNAPSHOT_CHUNK: 'sync_snapshot_chunk',
  MESSAGE_OUTBOX: 'message_outbox',
  DELETED_MESSAGE: 'deleted_message',
  HISTORY_GAP: 'history_gap',
} as const satisfies Record<string, TableName>;

/** The `config` row that names the user whose account is synchronised here. */
export const SYNC_OWNER = 'last_sync_seq_owner';
/** That user in SQL; NULL before the first sign-in. */
export const OWNER = `(SELECT value FROM config WHERE key = '${SYNC_OWNER}')`;

type Value<D extends string> =
  | (D extends `INTEGER${string}` ? number : string)
  | (D extends `${string}${'NOT NULL' | 'PRIMARY KEY'}${string}` ? never : null);

type Columns<Name extends TableName> = (typeof schema)[Name]['columns'];

export type Row<Name extends TableName> = {
  -readonly [Column in keyof Columns<Name>]: Columns<Name>[Column] extends infer D extends string
    ? Value<D>
    : never;
};

export type MessageRow = Row<'im_message_send'>;
export type SessionRow = Row<'session'>;
export type FriendRow = Row<'friend'>;
export type GroupRow = Row<'im_group'>;
export type GroupMemberRow = Row<'im_group_users'>;
export type UserInfoRow = Row<'user_info'>;
export type FileCacheRecord = Row<'file_cache'>;
export type ReminderRow = Row<'reminders'>;

/**
 * What SELECT lists to read whole rows of a table: every column, ids as text. Instead of some
 * columns it can list an expression.
 */
export function columnsOf<Name extends TableName>(
  table: Name,
  computed: { [Column in keyof Row<Name>]?: string } = {},
): string {
  const expressions: Record<string, string | undefined> = computed;
  return Object.entries(SCHEMA[table].columns)
    .map(([column, type]) => {
      const stored = `${table}.${column}`;
      const read = type.startsWith('ID') ? `CAST(${stored} AS TEXT)` : stored;
      return `${expressions[column] ?? read} AS ${column}`;
    })
    .join(', ');
}
