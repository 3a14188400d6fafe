import { render, screen } from '@testing-library/react-native';
import { Animated } from 'react-native';
import { Detail } from './Detail';

test.each([
  ['a photo of 24 megapixels', 5712, 4284, true],
  ['a long screenshot', 1080, 19_200, true],
  ['what the screen shows in full', 600, 400, false],
  ['more than fits into memory', 12_000, 9_000, false],
])('%s of %i × %i is read in full for a closer look: %s', async (_, width, height, isRead) => {
  const sizes = { picture: { width, height }, size: { width: 390, height: 675 } };
  await render(<Detail uri="file:///a.jpg" {...sizes} scale={new Animated.Value(1)} />);
  expect(screen.toJSON() !== null).toBe(isRead);
});
