import { appActivity } from '../../platform/system/activity';

/** Hears each return of the app to the front. Returns the function that ends it. */
export function onReturnToForeground(listener: () => void): () => void {
  let previous = appActivity.current();
  return appActivity.subscribe(state => {
    const isBack = state === 'active' && previous !== 'active';
    previous = state;
    if (isBack) listener();
  });
}

/** For what goes by itself after a while: its time begins anew with each return. Returns the end. */
export function afterShownFor(milliseconds: number, end: () => void): () => void {
  let timer: ReturnType<typeof setTimeout>;
  const run = () => {
    clearTimeout(timer);
    if (appActivity.current() !== 'background') timer = setTimeout(end, milliseconds);
  };
  run();
  const stopWatching = appActivity.subscribe(run);
  return () => {
    clearTimeout(timer);
    stopWatching();
  };
}
