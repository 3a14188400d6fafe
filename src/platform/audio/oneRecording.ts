/** One recording is heard at a time, and none beside live sound. */

let end: (() => void) | undefined;

/** Ends the one that is being heard. */
export const endRecording = () => end?.();

/** Whoever plays one says how it is ended, until the returned function is called. */
export function holdRecording(endThis: () => void): () => void {
  end = endThis;
  return () => {
    if (end === endThis) end = undefined;
  };
}
