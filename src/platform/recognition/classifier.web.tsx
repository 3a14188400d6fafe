import { useEffect } from 'react';
import type { ClassifierProps } from './classifier.types';

/** In a worker: in a frame it would hold up the page for a third of a second. */
export function Classifier({ onStart, onMessage, onError }: ClassifierProps) {
  useEffect(() => {
    const worker = new Worker('/nsfw/classifier.js');
    worker.onmessage = ({ data }) => onMessage(data);
    worker.onerror = () => onError();
    onStart(text => worker.postMessage(text));
    return () => worker.terminate();
  }, [onStart, onMessage, onError]);
  return null;
}
