/** The bars that move with the voice while it is recorded. Each level is between `FLOOR` and 1. */
import { clamp } from '../../core/clamp';

const FLOOR = 0.08;

export const FLAT_WAVE: readonly number[] = Array(30).fill(FLOOR);

/** −60 dB is silence. */
export const normalizeMetering = (decibels = Number.NaN) =>
  Number.isFinite(decibels) ? clamp((decibels + 60) / 60, FLOOR, 1) : FLOOR;

/** Two ripples run against each other, as high as the voice is loud; each bar follows them softly. */
export const createVoiceWaveLevels = (level: number, tick: number, previous: readonly number[]) =>
  FLAT_WAVE.map((_, bar) => {
    const ripples =
      0.42 * ripple(0.92 * tick + 1.37 * bar) + 0.2 * ripple(0.47 * tick - 0.71 * bar);
    const target = FLOOR + (1 - FLOOR) * level * (0.38 + ripples);
    return clamp(0.25 * (previous[bar] ?? FLOOR) + 0.75 * target, FLOOR, 1);
  });

const ripple = (angle: number) => (Math.sin(angle) + 1) / 2;
