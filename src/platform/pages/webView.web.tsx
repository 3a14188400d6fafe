/**
 * A page in a frame, with a storage of its own that is gone when the app's page closes. What the
 * person opens there joins the browser's own history, so a step back is one of the browser: it
 * leaves the screen when the page has nowhere to go back to. Of another site's pages a browser tells
 * nothing: neither where the person has gone, nor whether the site refuses to be framed.
 */
import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import type { WebViewProps } from './webView.types';

export function WebView({
  ref,
  url,
  script = '',
  onRequest,
  onLoad,
  onError,
  onNavigate,
  onMessage,
}: WebViewProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const origin = URL.parse(url)?.origin;
  const isOurs = origin === location.origin;

  useImperativeHandle(ref, () => ({
    goBack: () => history.back(),
    leaveFullScreen: () => false,
    reload() {
      const page = ownPage(frame.current);
      if (!page) return frame.current?.contentWindow?.location.replace('about:blank');
      page.location.reload();
      bePatient();
    },
  }));

  const receive = useEffectEvent(({ source, origin: sender, data }: MessageEvent) => {
    const isFromPage = source === frame.current?.contentWindow && sender === origin;
    if (isFromPage && typeof data === 'string') onMessage?.(data);
  });
  useEffect(() => {
    const listener = (event: MessageEvent) => receive(event);
    window.addEventListener('message', listener);
    return () => window.removeEventListener('message', listener);
  }, []);

  // The app's look can change while the page is open: with the system's, in the evening.
  useEffect(() => {
    const look = new MutationObserver(() => followLook(frame.current));
    look.observe(document.documentElement, { attributeFilter: ['style'] });
    return () => look.disconnect();
  }, []);

  const patience = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(patience.current), []);

  /** Of a failure some browsers say nothing: one shows its own page, another keeps the old one. */
  const lookWhatHappened = async () => {
    if (!isOurs) onLoad();
    else if (!ownPage(frame.current) || !(await isReachable(url))) onError();
  };
  const bePatient = () => {
    clearTimeout(patience.current);
    patience.current = setTimeout(lookWhatHappened, PATIENCE);
  };

  const onFrameLoad = async () => {
    clearTimeout(patience.current);
    const page = ownPage(frame.current);
    // The frame's own beginning, or the blank page from which it begins anew.
    if (page?.location.protocol === 'about:') {
      if (!origin) return onError();
      page.location.replace(url);
      return bePatient();
    }
    followLook(frame.current);
    const ask = (event: Event, address: string) => {
      if (onRequest?.(address) === false) event.preventDefault();
    };
    page?.navigation?.addEventListener('navigate', event => ask(event, event.destination.url));
    // Not every browser tells of a step to an address of the app's own kind.
    page?.document.addEventListener('click', event => {
      const { href } = (event.target as Element).closest('a') ?? {};
      if (href) ask(event, href);
    });
    const tellStep = () => onNavigate({ url: page?.location.href ?? url, canGoBack: true });
    page?.navigation?.addEventListener('currententrychange', tellStep);
    tellStep();
    // The browser's own error page looks like another site's.
    if (isOurs && !page && !(await isReachable(url))) onError();
    else onLoad();
  };

  return (
    <>
      <iframe
        ref={frame}
        title="网页"
        // What the script leaves in the storage is there when the page starts.
        srcDoc={`<script>${script}</script>`}
        onLoad={onFrameLoad}
        // Where the browser knows it, what a company's page stores goes with the page.
        {...{ credentialless: true }}
        sandbox={isOurs ? undefined : FOREIGN_PAGE}
        style={{ flex: 1, border: 0 }}
      />
      {!isOurs && (
        <p style={hint}>
          页面没有显示？
          <a href={url} target="_blank" rel="noreferrer" style={{ color: 'var(--accent)' }}>
            在浏览器中打开
          </a>
        </p>
      )}
    </>
  );
}

/** Milliseconds. */
const PATIENCE = 4000;

/** Everything but to put itself in the app's place. */
const FOREIGN_PAGE = [
  'allow-scripts allow-same-origin allow-forms allow-modals allow-downloads',
  'allow-popups allow-popups-to-escape-sandbox',
].join(' ');

/** Null while another site's page is shown. */
function ownPage(frame: HTMLIFrameElement | null): Window | null {
  try {
    // Asking for the address is what a browser refuses.
    return frame?.contentWindow?.location.href ? frame.contentWindow : null;
  } catch {
    return null;
  }
}

function followLook(frame: HTMLIFrameElement | null): void {
  const page = ownPage(frame);
  if (page) {
    page.document.documentElement.style.colorScheme = document.documentElement.style.colorScheme;
  }
}

/** Without what it asks for: that can be a ticket which works once, and the page still needs it. */
const isReachable = (url: string) =>
  fetch(url.replace(/[?#].*/, ''), { method: 'HEAD' }).then(
    () => true,
    () => false,
  );

const hint = {
  margin: 0,
  padding: '10px 16px',
  borderTop: '1px solid var(--border)',
  background: 'var(--surface)',
  color: 'var(--text-secondary)',
  font: '13px/18px system-ui, sans-serif',
  textAlign: 'center',
} as const;
