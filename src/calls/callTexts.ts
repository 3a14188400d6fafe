import type { Call } from './callMachine';

/** "05:07", and "75:00" after an hour and a quarter. */
const clock = (seconds: number) =>
  [Math.floor(seconds / 60), seconds % 60].map(part => String(part).padStart(2, '0')).join(':');

export function statusOf({ callState, currentCall, callDuration, endReason }: Call): string {
  switch (callState) {
    case 'calling':
      return '正在呼叫...';
    case 'ringing':
      return currentCall?.callType === 'video' ? '邀请你视频通话' : '邀请你语音通话';
    case 'connecting':
      return '连接中...';
    case 'connected':
      return clock(callDuration);
    default:
      return endReason ?? (callDuration > 0 ? `通话时长 ${clock(callDuration)}` : '通话已结束');
  }
}
