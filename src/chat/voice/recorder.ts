/** Runs the steps of ./recording against the microphone, for one button. */

import { createStore } from 'zustand';
import { permissions, showPermissionRefused } from '../../core/device/permissions';
import { explainWriteFailure } from '../../core/diskFull';
import { logWarn } from '../../core/log';
import { endRecording } from '../../platform/audio/oneRecording';
import { startRecording } from '../../platform/audio/recorder';
import type { Recording, RecordingProgress } from '../../platform/audio/recorder.types';
import { PermissionRefusedError } from '../../platform/privacy/permissions.types';
import { files } from '../../platform/storage/files';
import { IDLE, type RecordingEffect, type RecordingEvent, step } from './recording';
import { createVoiceWaveLevels, FLAT_WAVE, normalizeMetering } from './wave';

export interface RecordedVoice {
  path: string;
  /** Milliseconds. */
  duration: number;
  action: 'voice' | 'text';
}

interface Listener {
  onRecorded(voice: RecordedVoice): void;
  onNotice(text: string): void;
}

const RATIONALE = { title: '录音权限', message: '应用需要访问麦克风来录制语音消息' };
const REFUSED = { title: '无法录音', ability: '麦克风' };
const FAILED = '录音失败，请重试';

export function createRecorder({ onRecorded, onNotice }: Listener) {
  const store = createStore(() => ({ state: IDLE, levels: FLAT_WAVE }));
  let recording: Recording;

  function dispatch(event: RecordingEvent): void {
    const [state, effect] = step(store.getState().state, event);
    store.setState({ state });
    if (effect) void (effect.type === 'stop' ? stop(effect) : { ask, start }[effect.type]());
  }

  async function ask() {
    const answer = await permissions
      .request('RECORD_AUDIO', RATIONALE)
      .catch(error => logWarn('Permission error:', error));
    if (answer && answer !== 'granted') showPermissionRefused(REFUSED);
    dispatch({ type: answer === 'granted' ? 'permitted' : 'ended' });
  }

  async function start() {
    let tick = 0;
    const onProgress = ({ position, metering }: RecordingProgress) => {
      store.setState(({ levels }) => ({
        levels: createVoiceWaveLevels(normalizeMetering(metering), ++tick, levels),
      }));
      dispatch({ type: 'progress', position });
    };
    store.setState({ levels: FLAT_WAVE });
    // The microphone would hear it, and on an iPhone its end would be that of the recording.
    endRecording();
    try {
      recording = await startRecording(onProgress);
    } catch (error) {
      logWarn('Start recording error:', error);
      if (error instanceof PermissionRefusedError) showPermissionRefused(REFUSED);
      else onNotice(FAILED);
      return dispatch({ type: 'ended' });
    }
    dispatch({ type: 'started' });
  }

  async function stop({ outcome, duration }: Extract<RecordingEffect, { type: 'stop' }>) {
    // Without its end, the file has no index and does not play.
    let failure = FAILED;
    const path = await recording.stop().catch(error => {
      logWarn('Stop recording error:', error);
      failure = explainWriteFailure(error, FAILED);
    });
    dispatch({ type: 'ended' });
    if (outcome === 'voice' || outcome === 'text') {
      if (path) onRecorded({ path, duration, action: outcome });
      else onNotice(failure);
      return;
    }
    if (outcome === 'tooShort') onNotice('说话时间太短');
    if (path) files.remove(path).catch(() => {});
  }

  return { store, dispatch };
}
