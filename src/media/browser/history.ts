/** A page may take steps within one document. It counts them itself, and tells the app. */
import { parseOrNothing } from '../../core/json';
import { asFields } from '../../core/read';

export const WEBVIEW_HISTORY_SOURCE = 'vey-webview-history';

/** Runs in each document, and posts how many of its own entries lie behind the one that shows. */
export const webViewHistoryScript = `(() => {
  if (self.__veyWebViewHistory) return;
  self.__veyWebViewHistory = true;
  const entries = [location.href];
  let depth = 0;

  const report = () => {
    try {
      const message = { source: '${WEBVIEW_HISTORY_SOURCE}', depth };
      self.ReactNativeWebView?.postMessage(JSON.stringify(message));
    } catch {}
  };
  const moveTo = place => {
    if (place === depth) return;
    depth = place;
    report();
  };
  const record = () => {
    if (entries[depth] === location.href) return;
    entries.splice(depth + 1, Infinity, location.href);
    moveTo(depth + 1);
  };
  const reconcile = () => {
    const places = [depth, depth - 1, depth + 1, entries.indexOf(location.href)];
    const place = places.find(candidate => entries[candidate] === location.href);
    if (place === undefined) record();
    else moveTo(place);
  };
  const follow = (name, afterwards) => {
    const own = history[name];
    history[name] = function (...given) {
      const result = own.apply(this, given);
      afterwards();
      return result;
    };
  };

  follow('pushState', record);
  follow('replaceState', () => (entries[depth] = location.href));
  addEventListener('popstate', reconcile);
  addEventListener('hashchange', reconcile);
  addEventListener('pageshow', report);
  report();
})();
true;`;

/** The depth that the script has posted; null for any other message. */
export function parseWebViewHistoryMessage(text = ''): number | null {
  const { source, depth } = asFields(parseOrNothing(text.trim()));
  const isDepth = typeof depth === 'number' && Number.isInteger(depth) && depth >= 0;
  return source === WEBVIEW_HISTORY_SOURCE && isDepth ? depth : null;
}
