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
