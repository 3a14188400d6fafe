import { explainWriteFailure } from '../../core/diskFull';
import { device } from '../../platform/system/device';
import type { MigrationResult } from '../reports';
import type { MigrationError } from '../wire/packets';

export const megabytes = (bytes: number) => `${Math.round(bytes / 1_048_576)} MB`;

const OTHER_ACCOUNT = '两台设备登录的不是同一个账号';
const OTHER_VERSION = '两台设备的应用版本不兼容，请先更新';
const STALE_CODE = '二维码已失效，请在另一台设备上重新导出';
/** An iPhone that may not reach the network's other devices doesn't say so. */
const UNREACHABLE = `无法连接，请确认两台设备在同一网络中${
  device.os === 'ios' ? '，并在系统设置中允许应用访问本地网络' : ''
}`;

/** By an error's message where that is a reason of the protocol, else by its code. */
const ADVICE = new Map([
  ['INVALID_QR', '这不是聊天记录迁移的二维码'],
  ['ACCOUNT_MISMATCH', OTHER_ACCOUNT],
  ['PROTOCOL_UNSUPPORTED', OTHER_VERSION],
  ['Too many attempts', '尝试次数过多，请稍后再试'],
  ['HANDSHAKE_NAK', STALE_CODE],
  ['TOKEN_EXPIRED', '二维码已失效，请重新导出'],
  ['USER_CANCELLED', '对方已取消传输'],
  ['START_FAILED', '无法开始导出，请检查网络'],
  ['CONNECT_FAILED', UNREACHABLE],
  ['CONNECTION_ERROR', UNREACHABLE],
]);

export const adviceFor = ({ code, message }: MigrationError) =>
  ADVICE.get(message) ??
  ADVICE.get(code) ??
  explainWriteFailure(new Error(message), '传输已中断，重试不会产生重复消息');

/** What a completed transfer has not brought. */
export function lossesOf({
  failedMessages,
  failedFiles,
  discardedFiles,
}: MigrationResult): string[] {
  const lostFiles = failedFiles + discardedFiles;
  return [
    ...(failedMessages > 0 ? [`${failedMessages} 条消息未能迁移`] : []),
    ...(lostFiles > 0 ? [`${lostFiles} 个文件过大、已损坏或无法读取，未能迁移`] : []),
  ];
}
