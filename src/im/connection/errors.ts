/** How sending and connecting fail, and what the failures mean. */
import { RefusedError } from '../../core/errors';

/** The server refused a packet; the message is its text for the user. It is never sent again. */
export class MessageRejectedError extends RefusedError {
  override name = 'MessageRejectedError';
}

export const connectionLost = () => new Error('TCP connection lost');

const PASSING_CONDITIONS = [
  'broken pipe',
  'epipe',
  'connection reset',
  'econnreset',
  'connection aborted',
  'econnaborted',
  'software caused connection abort',
  'connection timed out',
  'etimedout',
  'operation timed out',
  'connection refused',
  'econnrefused',
  'network is unreachable',
  'enetunreach',
  'socket is closed',
  'socket closed',
  'not connected',
  'enotconn',
];

/** Whether a socket error only says that the network is bad at the moment. */
export function isTransientSocketError(error: unknown): boolean {
  const message = error instanceof Error ? error.message : error;
  if (typeof message !== 'string') return false;
  const text = message.toLowerCase();
  return PASSING_CONDITIONS.some(condition => text.includes(condition));
}

const FRIEND_APPLY_RESTRICTIONS = [
  '新账号暂不支持该操作，请稍后再试',
  '今日添加好友次数已达上限，请明天再试',
];

/** The server's sentence when it refuses a friend request; null for anything else. */
export function getFriendApplyRestrictionMessage(value: unknown): string | null {
  const text = typeof value === 'string' ? value.trim() : '';
  return FRIEND_APPLY_RESTRICTIONS.includes(text) ? text : null;
}
