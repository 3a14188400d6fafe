/**
 * Hold to talk. The finger, the permission and the microphone each take their own time; this puts
 * them in order, so that one press has one outcome at most.
 */

/** What lifting the finger does: send the recording, turn it into text, or drop it. */
type RecordAction = 'voice' | 'text' | 'cancel';

export interface RecordingState {
  phase: 'idle' | 'asking' | 'starting' | 'recording' | 'stopping';
  isPressing: boolean;
  action: RecordAction;
  /** Milliseconds recorded. */
  position: number;
}

export type RecordingEvent =
  | { type: 'press' | 'lift' | 'permitted' | 'started' }
  /** The system or another view took the gesture, or the button has gone. */
  | { type: 'abort' }
  /** Refused, failed or stopped: the microphone is free. */
  | { type: 'ended' }
  | { type: 'move'; dx: number; dy: number }
  | { type: 'progress'; position: number };

export type RecordingEffect =
  | { type: 'ask' | 'start' }
  | { type: 'stop'; outcome: RecordAction | 'tooShort'; duration: number };

type Step = [RecordingState, RecordingEffect?];

const MIN_DURATION = 1000;
const MAX_DURATION = 60_000;

export const IDLE: RecordingState = {
  phase: 'idle',
  isPressing: false,
  action: 'voice',
  position: 0,
};

export function step(state: RecordingState, event: RecordingEvent): Step {
  const { phase, isPressing } = state;
  switch (event.type) {
    case 'press':
      if (phase === 'idle') return ask(IDLE);
      // The last press still has its outcome to come.
      if (phase === 'starting' || phase === 'recording') return [state];
      return [{ ...IDLE, phase, isPressing: true }];
    case 'move': {
      const action = resolveVoiceRecordAction(event.dx, event.dy);
      return [isPressing && action !== state.action ? { ...state, action } : state];
    }
    case 'lift':
      return isPressing ? release(state) : [state];
    case 'abort':
      return isPressing ? release({ ...state, action: 'cancel' }) : [state];
    case 'permitted':
      return isPressing ? [{ ...state, phase: 'starting' }, { type: 'start' }] : [IDLE];
    case 'started':
      return isPressing ? [{ ...state, phase: 'recording' }] : stop(state);
    case 'progress': {
      if (phase !== 'recording') return [state];
      const next = { ...state, position: event.position };
      return event.position >= MAX_DURATION ? stop(next) : [next];
    }
    case 'ended':
      // A finger that came down while the microphone was being put away has waited for it.
      return phase === 'stopping' && isPressing ? ask(state) : [IDLE];
  }
}

/** By the finger's whole movement since the press; y grows downwards. */
export function resolveVoiceRecordAction(dx: number, dy: number): RecordAction {
  if (dy <= -80) return 'cancel';
  return dx >= 90 ? 'text' : 'voice';
}

export function statusOf({ phase, action, position }: RecordingState): string {
  if (phase !== 'recording') return '正在准备录音...';
  if (action === 'cancel') return '松开手指，取消发送';
  if (action === 'text') return '松开手指，转成文字';
  const secondsLeft = Math.max(0, Math.ceil((MAX_DURATION - position) / 1000));
  return secondsLeft <= 10 ? `还可以说 ${secondsLeft} 秒` : '松开发送';
}

const ask = (state: RecordingState): Step => [
  { ...state, phase: 'asking', isPressing: true },
  { type: 'ask' },
];

/** A start that is under way can't be called off: it is stopped when it has ended. */
const release = (state: RecordingState): Step =>
  state.phase === 'recording' ? stop(state) : [{ ...state, isPressing: false }];

function stop(state: RecordingState): Step {
  const { action, position } = state;
  const outcome = action !== 'cancel' && position < MIN_DURATION ? 'tooShort' : action;
  return [
    { ...state, phase: 'stopping', isPressing: false },
    // The report that ends a full minute comes a moment after it.
    { type: 'stop', outcome, duration: Math.min(position, MAX_DURATION) },
  ];
}
