/** Checks a picture or a video before it goes into a chat. Only a verdict stops it, never a fault. */
import { oneAtATime } from '../../core/async/oneAtATime';
import { logError, logWarn } from '../../core/log';
import { pictures } from '../../platform/media/pictures';
import { files } from '../../platform/storage/files';
import { videoFiles } from '../../platform/video/videoFiles';
import { centredSquare } from '../pick/crop';
import { nsfwWebViewHost } from './channel';
import { wakeClassifier } from './demand';
import {
  computeNsfwScore,
  isDetectableMime,
  NSFW_INPUT_SIZE,
  type NsfwScores,
  shouldBlock,
  shouldSkipDetection,
} from './rules';
import { getNsfwGateConfig } from './setting';

export const NSFW_REJECTED_MESSAGE = '该内容疑似违规，无法发送';

/** So long a picture waits for a classifier that is still loading, in milliseconds. */
const PATIENCE = 8000;

export class NsfwRejectedError extends Error {
  override name = 'NsfwRejectedError';

  constructor(readonly scores: NsfwScores) {
    super('nsfw rejected');
  }
}

export const isNsfwRejected = (error: unknown) => error instanceof NsfwRejectedError;

/** Nine photos, decoded at once, are more than a phone's memory holds. */
const inTurn = oneAtATime();

/** Rejects with `NsfwRejectedError`, and with nothing else. */
export async function detectMedia(path: string, mime: string): Promise<void> {
  if (!isDetectableMime(mime) || !wakeClassifier()) return;
  await nsfwWebViewHost.warmedUp(PATIENCE);
  if (!nsfwWebViewHost.isReady()) return;
  const kind = /^video\//i.test(mime) ? 'video' : 'image';
  const scores = await inTurn(() => (kind === 'video' ? scoreVideo : scoreImage)(path)).catch(
    error => logWarn('[nsfw] no verdict:', error),
  );
  if (!scores || !shouldBlock(scores, getNsfwGateConfig().threshold)) return;
  const score = computeNsfwScore(scores).toFixed(3);
  logError('nsfw_gate_block', `score=${score} kind=${kind} mime=${mime}`);
  throw new NsfwRejectedError(scores);
}

async function scoreImage(path: string): Promise<NsfwScores | null> {
  const size = await pictures.sizeOf(path);
  if (shouldSkipDetection(size.width, size.height)) return null;
  const crop = centredSquare(size);
  const side = Math.min(crop.width, NSFW_INPUT_SIZE);
  const small = await pictures.resize(path, { crop, width: side, height: side, quality: 0.8 });
  const base64 = await files.readBase64(small.path).finally(() => discard(small.path));
  return nsfwWebViewHost.classify(`data:image/jpeg;base64,${base64}`);
}

/** By its frame after one second: the very first is often black. */
async function scoreVideo(path: string): Promise<NsfwScores | null> {
  // Room enough for the short side of a tall video to fill the model's square.
  const frameAt = (seconds: number) =>
    videoFiles.frameAt(path, { seconds, maxSide: 2 * NSFW_INPUT_SIZE });
  const frame = await frameAt(1).catch(() => frameAt(0));
  return scoreImage(frame.path).finally(() => discard(frame.path));
}

const discard = (path: string) => files.remove(path).catch(() => {});
