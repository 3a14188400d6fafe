/**
 * Plays a recording once, from a web address or a path of `files`. `onEnd` hears of its end, with the
 * reason if it could not be played. After the returned function nothing sounds and nothing is
 * reported, also when the recording was still loading.
 */
export type PlayRecording = (source: string, onEnd: (error?: unknown) => void) => () => void;
