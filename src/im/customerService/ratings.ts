/** Ratings of customer-service sessions: what the server holds is what the store shows. */
import { RefusedError } from '../../core/errors';
import { csApi } from './csApi';
import { useCsStore } from './csStore';

export const STARS: readonly number[] = [1, 2, 3, 4, 5];

/** Resolves to whether the session has been rated. */
export async function lookUpRating(sessionId: number): Promise<boolean> {
  const rating = (await csApi.session(sessionId))?.rating ?? 0;
  const isRated = STARS.includes(rating);
  if (isRated) useCsStore.getState().rememberRating(sessionId, rating);
  return isRated;
}

/** A session that was rated before, on another phone for example, keeps that rating. */
export async function rateSession(sessionId: number, stars: number): Promise<void> {
  try {
    await csApi.rate(sessionId, stars);
    useCsStore.getState().rememberRating(sessionId, stars);
  } catch (error) {
    const wasRated =
      error instanceof RefusedError && (await lookUpRating(sessionId).catch(() => false));
    if (!wasRated) throw error;
  }
}
