/** A browser has no share sheet: other programs hand things over by dropping or pasting them. */
import { saveBlob } from '../storage/files.web';
import type { OnShared, SharedThing } from './sharedContent.types';

export const onShared: OnShared = listener => {
  const listening = new AbortController();
  const on = <Name extends keyof WindowEventMap>(
    name: Name,
    heard: (event: WindowEventMap[Name]) => void,
  ) => window.addEventListener(name, heard, { signal: listening.signal });

  const take = (event: Event, data: DataTransfer | null) => {
    if (!data || event.defaultPrevented) return;
    const text = data.getData('text/plain');
    // Words for a field stay there, also when their program has put a picture of them beside.
    if (text && isField(event.target)) return;
    const things =
      data.files.length > 0 ? [...data.files].map(thingOf) : text.trim() ? [{ text }] : [];
    if (things.length === 0) return;
    event.preventDefault();
    void listener({ things });
  };

  let isOwnDrag = false;
  on('dragstart', event => {
    isOwnDrag = !event.defaultPrevented;
  });
  on('dragend', () => {
    isOwnDrag = false;
  });
  // Without this the browser would open the file in place of the app.
  on('dragover', event => isOwnDrag || event.preventDefault());
  on('drop', event => isOwnDrag || take(event, event.dataTransfer));
  on('paste', event => take(event, event.clipboardData));
  return () => listening.abort();
};

const thingOf = (file: File): SharedThing => ({
  name: file.name,
  mimeType: file.type,
  size: file.size,
  saveAs: path => saveBlob(path, file),
});

const isField = (target: EventTarget | null) =>
  target instanceof HTMLElement && (target.isContentEditable || target.matches('input, textarea'));
