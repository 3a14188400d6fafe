import { AT_REST, type Effect, followGesture, readingScaleOf, type Signal, WHOLE } from './gesture';
import { clampCarouselTranslate, resolvePageAfterSwipe } from './paging';

const touch: Signal = { type: 'touch', spread: 0 };
const move = (dx: number, dy: number, spread = 0): Signal => ({ type: 'move', dx, dy, spread });
const release = (dx = 0, dy = 0, now = 0): Signal => ({ type: 'release', dx, dy, vx: 0, now });
const tap = (now: number) => [touch, release(0, 0, now)];
const drag = (dx: number, dy: number) => [touch, move(dx, dy), release(dx, dy)];
const pinch = (factor: number) => [touch, move(0, 0, 100), move(0, 0, 100 * factor), release()];

const size = { width: 400, height: 640 };

function follow(signals: Signal[], canZoom = true, readingScale?: number) {
  const page = { ...size, canZoom, readingScale };
  let state = AT_REST;
  const asked: Effect['type'][] = [];
  for (const signal of signals) {
    const [next, ...effects] = followGesture(state, signal, page);
    state = next;
    asked.push(...effects.map(({ type }) => type).filter(type => type !== 'zoom'));
  }
  return { asked, zoom: state.zoom };
}

const at = (scale: number, x = 0, y = 0) => ({ scale, x, y });

test.each<[string, Signal[], Effect['type'][], typeof WHOLE]>([
  ['a tap', tap(0), ['closeSoon'], WHOLE],
  ['two slow taps', [...tap(0), ...tap(280)], ['closeSoon', 'closeSoon'], WHOLE],
  ['a double tap', [...tap(0), ...tap(279)], ['closeSoon', 'stayOpen'], at(2)],
  ['a double tap at 3×', [...pinch(3), ...tap(0), ...tap(99)], ['closeSoon', 'stayOpen'], WHOLE],
  ['a long press', [touch, { type: 'held' }, release()], ['openActions'], WHOLE],
  ['a press that wobbles', [touch, move(0, 9), { type: 'held' }, release(0, 9)], [], WHOLE],
  ['a wide pinch', pinch(5), [], at(4)],
  ['a slight pinch', pinch(1.04), [], WHOLE],
  ['a drag at 2×', [...pinch(2), ...drag(900, 900)], [], at(2, 200, 320)],
  ['pinching in again', [...pinch(2), ...drag(900, 0), ...pinch(0.75)], [], at(1.5, 100)],
  ['a drag down', drag(20, 120), ['close'], WHOLE],
  ['a slanted drag', drag(100, 120), [], WHOLE],
  ['a swipe', drag(-50, 10), ['swipe', 'endSwipe'], WHOLE],
  [
    'a swipe that is taken away',
    [touch, move(-50, 0), { type: 'interrupt', dx: -50, vx: 0 }],
    ['swipe', 'endSwipe'],
    WHOLE,
  ],
])('%s on a picture', (_, signals, asked, zoom) => {
  expect(follow(signals)).toEqual({ asked, zoom });
});

test('a long screenshot is read as wide as the page, from its top', () => {
  const scale = readingScaleOf({ width: 1000, height: 16_000 }, size);
  expect(scale).toBe(10);
  expect(readingScaleOf({ width: 12_000, height: 2500 }, size)).toBe(undefined);
  expect(readingScaleOf({ width: 1080, height: 2400 }, { width: 1900, height: 800 })).toBe(
    undefined,
  );
  const zoomAfter = (...signals: Signal[]) => follow(signals, true, scale).zoom;
  expect(zoomAfter(...tap(0), ...tap(99))).toEqual(at(10, 0, 2880));
  expect(zoomAfter(...pinch(5), ...drag(50, 400), ...pinch(3))).toEqual(at(10, 0, 800));
});

test('a video knows no zoom', () => {
  expect(follow([...tap(0), ...tap(99)], false).asked).toEqual(['closeSoon', 'closeSoon']);
  expect(follow(pinch(2), false).zoom).toEqual(WHOLE);
});

test.each([
  [1, -101, 0, 2],
  [1, -100, -0.61, 2],
  [1, -100, -0.6, 1],
  [1, 101, 0, 0],
  [1, 150, -0.7, 2],
  [2, -300, -2, 2],
])('from page %i of three, %i points at speed %d lead to page %i', (index, dx, vx, page) => {
  expect(resolvePageAfterSwipe(dx, vx, { index, count: 3, width: 400 })).toBe(page);
});

test('a swipe shows no more than the neighbouring page', () => {
  const strip = { index: 0, count: 3, width: 400 };
  expect([50, -600].map(offset => clampCarouselTranslate(offset, strip))).toEqual([0, -400]);
  expect(clampCarouselTranslate(-50, { ...strip, count: 1 })).toBe(0);
});
