import { placePopover } from './popoverPlacement';

const window = { width: 360, height: 800 };

// Twelve actions make two rows: 324 wide, 164 high.
test.each([
  ['above the bubble', { y: 400, height: 50 }, { top: 221, edge: 'bottom' }],
  ['just below the header', { y: 239, height: 50 }, { top: 60, edge: 'bottom' }],
  ['below, for want of room above', { y: 238, height: 50 }, { top: 296, edge: 'top' }],
  ['over a bubble that fills the screen', { y: 100, height: 600 }, { top: 624, edge: undefined }],
])('stands %s', (_, { y, height }, { top, edge }) => {
  const bubble = { x: 60, width: 100, y, height };
  const placement = placePopover({ bubble, window, actionCount: 12 });
  expect({ top: placement.top, edge: placement.arrow?.edge }).toEqual({ top, edge });
});

test('keeps to the window while its arrow points at the bubble', () => {
  const place = (x: number, actionCount: number) =>
    placePopover({ bubble: { x, y: 400, width: 40, height: 50 }, window, actionCount });
  expect(place(0, 12)).toMatchObject({ left: 12, width: 324, arrow: { left: 1 } });
  expect(place(320, 12)).toMatchObject({ left: 24, arrow: { left: 309 } });
  expect(place(160, 3).left + place(160, 3).width / 2).toBe(180);
});
