/** The settings as the member has just set them, until the server has answered; then as they are. */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { showAlert } from '../../platform/dialogs/alert';
import { DEFAULT_SETTINGS, LONGEST_LEAD_TIME } from '../records';
import { useAttendanceStore } from './attendanceStore';
import { rememberMember } from './clocking';
import { explainSilence } from './reminders';
import { useAttendance } from './useAttendance';

/** Milliseconds without a key, after which the lead time is saved. */
const TYPING_PAUSE = 500;

interface Waiting {
  minutes: number;
  timer: ReturnType<typeof setTimeout>;
  isSameMember(): boolean;
}

export function useSettingsForm() {
  const { settings, loading, updateQuickClock, updateRemind } = useAttendance();
  const stored = settings ?? DEFAULT_SETTINGS;
  const [flipped, setFlipped] = useState<{ quickClock?: boolean; remind?: boolean }>({});
  const [typed, setTyped] = useState<string>();
  const unanswered = useRef(0);
  const isTyping = useRef(false);
  const waiting = useRef<Waiting>(undefined);
  const leadTime = typed ?? String(stored.remindBeforeMinutes);

  const save = async (saving: Promise<boolean>) => {
    const isSameMember = rememberMember();
    unanswered.current += 1;
    const isSaved = await saving;
    unanswered.current -= 1;
    if (!isSameMember()) return;
    if (unanswered.current === 0) setFlipped({});
    if (!isSaved || (unanswered.current === 0 && !isTyping.current)) setTyped(undefined);
    if (!isSaved) showAlert('提示', useAttendanceStore.getState().error ?? '更新设置失败');
  };

  /** The lead time that was still to be saved, if there was one, and for this company. */
  const stopWaiting = () => {
    const { minutes, timer, isSameMember } = waiting.current ?? {};
    clearTimeout(timer);
    waiting.current = undefined;
    return isSameMember?.() ? minutes : undefined;
  };

  const saveLeadTime = () => {
    const minutes = stopWaiting();
    if (minutes !== undefined) void save(updateRemind(true, minutes));
  };
  const onLeave = useEffectEvent(saveLeadTime);
  useEffect(() => () => onLeave(), []);

  return {
    loading,
    quickClock: flipped.quickClock ?? stored.quickClockEnabled === 1,
    remind: flipped.remind ?? stored.remindEnabled === 1,
    leadTime,

    setQuickClock(quickClock: boolean) {
      setFlipped(others => ({ ...others, quickClock }));
      void save(updateQuickClock(quickClock));
    },

    setRemind(remind: boolean) {
      stopWaiting();
      isTyping.current = false;
      setFlipped(others => ({ ...others, remind }));
      if (remind) void explainSilence();
      const minutes = Number(leadTime) > LONGEST_LEAD_TIME ? stored.remindBeforeMinutes : leadTime;
      const isKnown = settings !== null || typed !== undefined;
      const sent = Number(minutes) || DEFAULT_SETTINGS.remindBeforeMinutes;
      void save(updateRemind(remind, isKnown ? sent : undefined));
    },

    typeLeadTime(text: string) {
      const digits = text.replace(/\D/g, '');
      stopWaiting();
      isTyping.current = true;
      setTyped(digits);
      if (digits === '' || Number(digits) > LONGEST_LEAD_TIME) return;
      waiting.current = {
        minutes: Number(digits),
        timer: setTimeout(saveLeadTime, TYPING_PAUSE),
        isSameMember: rememberMember(),
      };
    },

    /** What could not be saved gives way to what is stored. */
    leaveLeadTime() {
      isTyping.current = false;
      saveLeadTime();
      if (unanswered.current === 0) setTyped(undefined);
    },
  };
}
