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

  const catchLinks = () => {
    for (const link of frame.current?.contentDocument?.links ?? []) {
      link.addEventListener('click', event => {
        event.preventDefault();
        onLink?.(link.getAttribute('href') ?? '');
      });
    }
  };

  return (
    <iframe
      // Another text in the same frame would be a step in the browser's history.
      key={html}
      ref={frame}
      title={title}
      sandbox={onMessage ? 'allow-scripts' : 'allow-same-origin'}
      srcDoc={html}
      onLoad={catchLinks}
      style={{ flex: 1, minHeight: 0, border: 0 }}
    />
  );
}
