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

const now = Date.now();
type Fix = NonNullable<Awaited<ReturnType<typeof Location.getPosition>>>;
const fix = (horizontalAccuracy: number, age: number) =>
  ({
    coordinates: { latitude: horizontalAccuracy, longitude: 0 },
    horizontalAccuracy,
    timestamp: now - age,
  }) as Fix;

const dispose = jest.fn();
function find(first: Fix, ...later: Fix[]) {
  jest.mocked(Location.getPosition).mockResolvedValue(first);
  jest.mocked(Location.watchPosition).mockImplementation(({ onPosition }) => {
    setTimeout(() => later.forEach(onPosition));
    return { dispose } as unknown as ReturnType<typeof Location.watchPosition>;
  });
  return locationService.current({ timeout: 300, maxAge: 60_000 });
}

test('a rough fix, which would judge a clock in the office as outside, waits for an exact one', async () => {
  const yesterdays = fix(5, 86_400_000);
  const place = await find(fix(1400, 3), yesterdays, fix(600, 2), fix(30, 1));
  expect(place.latitude).toBe(30);
  expect(dispose).toHaveBeenCalledTimes(1);
});

test('where the clock is minutes fast, each fix looks old; one that is old is no position', async () => {
  const place = await find(fix(10, 300_000), fix(20, 299_000));
  expect(place.latitude).toBe(20);
  await expect(find(fix(10, 300_000), fix(10, 300_000))).rejects.toThrow('No position');
});

test('a place whose name does not come is left without one: a clock would wait for it', async () => {
  jest.useFakeTimers();
  const address = locationService.addressOf({ latitude: 39.9, longitude: 116.4 });
  await jest.advanceTimersByTimeAsync(5000);
  expect(await address).toBeNull();
  jest.useRealTimers();
});
