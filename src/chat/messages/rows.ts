import { MINUTE } from '../../core/time/durations';
import { formatTime } from '../../core/time/timeLabel';
import type { DisplayMessage } from '../displayMessage';

/** What the list draws, one below the other. */
type Row = LineRow | MessageRow;

/** The time of what follows, or a notice of the system. */
interface LineRow {
  kind: 'time' | 'notice';
  key: string;
  text: string;
}

interface MessageRow {
  kind: 'message';
  key: string;
  message: DisplayMessage;
  /** The message follows one of the same person, without a pause. */
  continuesRun: boolean;
}

/** A longer silence than this gets a time line. */
const PAUSE = 5 * MINUTE;

/** From the messages, oldest first. */
export function toRows(messages: readonly DisplayMessage[], now = Date.now()): Row[] {
  return messages.flatMap((message, index): Row[] => {
    const { id: key, type, content, senderId, timestamp } = message;
    const previous = messages[index - 1];
    const isAfterPause = !previous || timestamp - previous.timestamp > PAUSE;
    const row: Row =
      type === 'action'
        ? { kind: 'notice', key, text: content }
        : {
            kind: 'message',
            key,
            message,
            continuesRun:
              !isAfterPause && previous.type !== 'action' && previous.senderId === senderId,
          };
    if (!isAfterPause) return [row];
    return [{ kind: 'time', key: `time:${key}`, text: formatTime(timestamp, now) }, row];
  });
}

/** Whether the drawn row would look the same. */
export function isSameRow(one: Row, other: Row): boolean {
  if (one.kind === 'message') {
    return (
      other.kind === 'message' &&
      one.message === other.message &&
      one.continuesRun === other.continuesRun
    );
  }
  return one.kind === other.kind && one.text === other.text;
}
