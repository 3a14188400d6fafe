import { toMinutesAndSeconds } from '../core/time/calendar';
import type { Call } from './callMachine';

export function statusOf({ callState, currentCall, callDuration, endReason }: Call): string {
  switch (callState) {
    case 'calling':
      return '正在呼叫...';
    case 'ringing':
      return currentCall?.callType === 'video' ? '邀请你视频通话' : '邀请你语音通话';
    case 'connecting':
      return '连接中...';
    case 'connected':
      return toMinutesAndSeconds(callDuration);
    default:
      return (
        endReason ??
        (callDuration > 0 ? `通话时长 ${toMinutesAndSeconds(callDuration)}` : '通话已结束')
      );
  }
}
