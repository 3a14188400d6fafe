import { create } from 'zustand';
import type { Stream } from '../../platform/video/rtc';

/** The pictures of the running video call. */
export const useVideoStreams = create<{ own?: Stream; remote?: Stream }>()(() => ({}));
