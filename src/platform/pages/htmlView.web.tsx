/** A frame gets scripts or the app's origin, never both: together they would reach the tokens. */
import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import type { HtmlViewProps } from './htmlView.types';

export function HtmlView({ ref, title, html, onMessage, onLink }: HtmlViewProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  // The page has no origin by which it could be named.
  useImperativeHandle(
    ref,
    () => ({ post: text => frame.current?.contentWindow?.postMessage(text, '*') }),
    [],
  );

  const receive = useEffectEvent(({ source, data }: MessageEvent) => {
    if (source === frame.current?.contentWindow && typeof data === 'string') onMessage?.(data);
  });
  useEffect(() => {
    const listener = (event: MessageEvent) => receive(event);
    window.addEventListener('message', listener);
    return () => window.removeEventListener('message', listener);
  }, []);

  const catchLink = useEffectEvent((event: MouseEvent, page: Document) => {
    const link = [...page.links].find(one => event.composedPath().includes(one));
    if (!link) return;
    event.preventDefault();
    onLink?.(link.getAttribute('href') ?? '');
  });
  const runsScripts = onMessage !== undefined;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each text has a frame of its own
  useEffect(() => {
    if (runsScripts) return;
    // Not at "load": that waits for the slowest picture, and until then a link would replace the page.
    let waiting = requestAnimationFrame(function listen() {
      const page = frame.current?.contentDocument;
      if (page?.URL !== 'about:srcdoc') waiting = requestAnimationFrame(listen);
      else page.addEventListener('click', event => catchLink(event, page));
    });
    return () => cancelAnimationFrame(waiting);
  }, [html, runsScripts]);

  return (
    <iframe
      // Another text in the same frame would be a step in the browser's history.
      key={html}
      ref={frame}
      title={title}
      sandbox={runsScripts ? 'allow-scripts' : 'allow-same-origin'}
      // The document's toolbar is outside: who presses a button there goes on typing in here.
      allow={runsScripts ? 'focus-without-user-activation' : undefined}
      srcDoc={html}
      style={{ flex: 1, minHeight: 0, border: 0 }}
    />
  );
}
