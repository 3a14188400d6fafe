/** The numbers and the one packet of the IM connection, shared by client and service. */

export enum CommandType {
  LOGIN = 0,
  HEARTBEAT = 1,
  COMMON_DATA = 2,
  LOGOUT = 3,
  RECEIVED = 4,
  ECHO = 5,
}

export enum ServerCommandType {
  LOGIN_ACK = 50,
  HEARTBEAT_ACK = 51,
  ERROR = 52,
  ECHO_ACK = 53,
  KICKOUT = 54,
}

/** What a data packet is about. */
export enum TypeuEnum {
  GROUP_CHAT = 0,
  SINGLE_CHAT = 1,
  FRIEND_APPLY = 2,
  FRIEND_HANDLE = 3,
  FRIEND_DELETE = 4,
  FRIEND_TO_BLACK_LIST = 5,
  FRIEND_REMOVE_BLACK_LIST = 6,
  CREATE_GROUP = 7,
  MODIFY_GROUP = 8,
  REMOVE_SINGLE_GROUP_MEMBER = 9,
  DISSOLVE_GROUP = 10,
  QUIT_GROUP = 11,
  SET_ADMIN = 12,
  REMOVE_ADMIN = 13,
  INVITE_TO_GROUP = 14,
  JOIN_GROUP = 15,
  AGREE_JOIN_GROUP = 16,
  REJECT_JOIN_GROUP = 17,
  SESSION_MESSAGE = 18,
  SESSION_MESSAGE_PAGE = 19,
  MESSAGE_RECALL = 20,
  INPUT_STATUS = 21,
  CHANGE_OWNER = 22,
  MUTE_USER = 23,
  REMOVE_MUTE_USER = 24,
  SESSION_PAGE = 25,
  SHARE_MESSAGE = 26,
  CALL_INVITE = 27,
  CALL_ACCEPT = 28,
  CALL_REJECT = 29,
  CALL_HANGUP = 30,
  CALL_CANCEL = 31,
  USER_PROFILE_CHANGED = 32,
  SYNC_DELTA_REQUEST = 33,
  SYNC_DELTA_PAGE = 34,
  SESSION_READ_SYNC = 35,
  SESSION_PREF_SYNC = 36,
  SESSION_DELETE_SYNC = 37,
  SYNC_COMMAND_ACK = 38,
  CS_SESSION_STATE = 39,
  CALL_ACTIVITY = 40,
}

/** The server's name in `from` and `to`. */
export const SERVER = '0';

/** A field that a kind of packet does not use is left out, never null. */
export interface ProtocolPacket {
  type: CommandType | ServerCommandType;
  /** JSON text for data packets; the fingerprint for an acknowledgement; plain text for a kick-out. */
  dataContent?: string;
  from?: string;
  to?: string;
  /** Fingerprint: the name that acknowledgements and refusals refer to. */
  fp?: string;
  typeu?: TypeuEnum;
  /** Asks the receiver for an acknowledgement of this fingerprint. */
  QoS?: boolean;
}
