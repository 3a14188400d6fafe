/** When a picture is looked at, and when it is refused. */
import { clamp } from '../../core/clamp';
import { parseOrNothing } from '../../core/json';
import { asFields } from '../../core/read';

export const NSFW_THRESHOLD = 0.8;
/** Pixels. Of anything smaller the model makes nothing. */
export const NSFW_MIN_SIDE = 96;
export const NSFW_INPUT_SIZE = 224;

export interface NsfwScores {
  porn: number;
  hentai: number;
  sexy: number;
}

export interface NsfwGateConfig {
  enabled: boolean;
  threshold?: number;
}

export const computeNsfwScore = ({ porn, hentai, sexy }: NsfwScores) => porn + hentai + sexy;

export const shouldBlock = (scores: NsfwScores, threshold = NSFW_THRESHOLD) =>
  computeNsfwScore(scores) >= threshold;

export const shouldSkipDetection = (width: number, height: number) =>
  !(width >= NSFW_MIN_SIDE && height >= NSFW_MIN_SIDE);

export const isDetectableMime = (mime: string) => /^(image\/(?!gif$)|video\/)/i.test(mime);

/** Null when it is of no use. A slip of the operator's can neither refuse everything nor nothing. */
export function parseRemoteNsfwSetting(text: string): NsfwGateConfig | null {
  const { enabled, threshold } = asFields(parseOrNothing(text));
  if (typeof enabled !== 'boolean') return null;
  const isGiven = typeof threshold === 'number' || typeof threshold === 'string';
  if (!isGiven || !Number.isFinite(Number(threshold))) return { enabled };
  return { enabled, threshold: clamp(Number(threshold), 0.5, 0.99) };
}
