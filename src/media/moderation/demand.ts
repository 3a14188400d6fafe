/** The classifier weighs megabytes: it is loaded when the first picture is about to be sent. */
import { getNsfwGateConfig } from './setting';

let startClassifier: (() => void) | undefined;

/** For whoever can run it. Returns the end of the offer. */
export function offerClassifier(start: () => void): () => void {
  startClassifier = start;
  return () => {
    startClassifier = undefined;
  };
}

/** Lets it load while the person is still choosing. False when none will come. */
export function wakeClassifier(): boolean {
  if (!startClassifier || !getNsfwGateConfig().enabled) return false;
  startClassifier();
  return true;
}
