import { Location } from 'expo-location/next';
import { locationService } from './location';

jest.mock('expo-location/next', () => ({
  Location: {
    requestForegroundPermissions: async () => ({ granted: true, accuracy: 'full' }),
    getPosition: jest.fn(),
    watchPosition: jest.fn(),
    reverseGeocode: () => new Promise(() => {}),
  },
  LocationAccuracy: { REDUCED: 'reduced' },
  LocationProfile: {},
}));

test('a rough fix, which would judge a clock in the office as outside, waits for an exact one', async () => {
  const now = Date.now();
  const fix = (horizontalAccuracy: number, age: number) =>
    ({
      coordinates: { latitude: horizontalAccuracy, longitude: 0 },
      horizontalAccuracy,
      timestamp: now - age,
    }) as Awaited<ReturnType<typeof Location.getPosition>> & object;
  jest.mocked(Location.getPosition).mockResolvedValue(fix(1400, 3));
  const dispose = jest.fn();
  jest.mocked(Location.watchPosition).mockImplementation(({ onPosition }) => {
    const yesterdays = fix(5, 86_400_000);
    setTimeout(() => [yesterdays, fix(600, 2), fix(30, 1)].forEach(onPosition));
    return { dispose } as unknown as ReturnType<typeof Location.watchPosition>;
  });
  const place = await locationService.current({ timeout: 10_000, maxAge: 60_000 });
  expect(place.latitude).toBe(30);
  expect(dispose).toHaveBeenCalledTimes(1);
});

test('a place whose name does not come is left without one: a clock would wait for it', async () => {
  jest.useFakeTimers();
  const address = locationService.addressOf({ latitude: 39.9, longitude: 116.4 });
  await jest.advanceTimersByTimeAsync(5000);
  expect(await address).toBeNull();
  jest.useRealTimers();
});
