/**
 * React Native Web's own modal takes the keys only once it has faded in, and keeps them until it has
 * faded out: what is typed meanwhile reaches the wrong place. Here the fading is for the eye only.
 */
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { rememberFocus } from '../input/focus';
import { ignoreSecondClick } from '../input/secondClick';
import { onDismiss } from '../screen/backButton';
import type { ModalLayerProps } from './modalLayer.types';
import { noteOpen } from './turns';

/** Milliseconds. */
const FADE = 220;

export function ModalLayer(props: ModalLayerProps) {
  const { visible } = props;
  const [state, setState] = useState({ visible, isDrawn: visible, openings: 0 });
  if (visible !== state.visible) {
    setState({ visible, isDrawn: true, openings: state.openings + (visible ? 1 : 0) });
  }
  if (!state.isDrawn) return null;
  const onGone = () => setState(now => ({ ...now, isDrawn: now.visible }));
  // What opens again while it fades out begins anew all the same.
  return createPortal(<Layer key={state.openings} {...props} onGone={onGone} />, document.body);
}

/** One opening. */
function Layer(props: ModalLayerProps & { onGone(): void }) {
  const { visible, label, isKept = false, children } = props;
  const element = useRef<HTMLDivElement>(null);
  // Before a field inside takes the focus.
  const [returnFocus] = useState(rememberFocus);
  const close = useEffectEvent(() => props.onClose());
  const leave = useEffectEvent(() => props.onGone());

  useLayoutEffect(() => {
    const fading = element.current?.animate(
      { opacity: visible ? [0, 1] : [1, 0] },
      { duration: FADE, easing: 'ease-out', fill: visible ? 'none' : 'forwards' },
    );
    if (visible) return onDismiss(() => close());
    fading?.addEventListener('finish', () => leave());
  }, [visible]);

  const isClosable = visible && !isKept;
  useEffect(() => (isClosable ? noteOpen(() => close()) : undefined), [isClosable]);

  useEffect(() => {
    const layer = element.current;
    if (!visible || !layer) return;
    const release = holdFocus(layer);
    ignoreSecondClick();
    return () => {
      release();
      ignoreSecondClick();
      // What was chosen here may have given the focus to something else.
      const focused = document.activeElement;
      if (focused === document.body || layer.contains(focused)) returnFocus();
    };
  }, [visible, returnFocus]);

  return (
    <div
      ref={element}
      role="dialog"
      aria-modal
      aria-label={label}
      aria-hidden={!visible}
      inert={!visible}
      tabIndex={-1}
      style={{
        position: 'fixed',
        inset: 0,
        // A message's banner lies between: the chat that it opens would lie beneath what is kept.
        zIndex: isKept ? 10001 : 9999,
        display: 'flex',
        flexDirection: 'column',
        outline: 'none',
      }}
    >
      {children}
    </div>
  );
}

/** Those that are open, the topmost last. */
const layers: HTMLElement[] = [];

/** Brings the focus into the layer, where Tab goes round. Returns the function that ends it. */
function holdFocus(layer: HTMLElement): () => void {
  const goRound = (event: KeyboardEvent) => {
    if (event.key !== 'Tab' || layers.at(-1) !== layer) return;
    // An alert stands above every layer.
    if (document.querySelector('dialog[open]')) return;
    const stops = inside(layer).filter(isTabStop);
    if (event.shiftKey) stops.reverse();
    const [focused, last] = [document.activeElement, stops.at(-1)];
    const ahead = event.shiftKey
      ? Node.DOCUMENT_POSITION_PRECEDING
      : Node.DOCUMENT_POSITION_FOLLOWING;
    const isWithin = focused !== layer && layer.contains(focused);
    if (isWithin && last && (focused?.compareDocumentPosition(last) ?? 0) & ahead) return;
    event.preventDefault();
    stops[0]?.focus();
  };
  layers.push(layer);
  document.addEventListener('keydown', goRound, { capture: true });
  if (!layer.contains(document.activeElement)) {
    const first = inside(layer).find(it => isTabStop(it) || it.matches(RESTING_PLACE)) ?? layer;
    // A sheet is still below the edge.
    first.focus({ preventScroll: true });
  }
  return () => {
    layers.splice(layers.indexOf(layer), 1);
    document.removeEventListener('keydown', goRound, { capture: true });
  };
}

/** A plain view that takes the focus at first, where a stray Enter must press nothing. */
const RESTING_PLACE = '[tabindex="-1"]:not([role])';

const inside = (layer: HTMLElement) => [...layer.querySelectorAll<HTMLElement>('*')];

const isTabStop = (element: HTMLElement) =>
  element.tabIndex >= 0 && !element.matches(':disabled') && element.getClientRects().length > 0;
