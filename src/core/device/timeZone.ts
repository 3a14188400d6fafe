import { DAY } from '../time/durations';
import { deviceZone, toWallTime } from '../time/timeZones';
import { onReturnToForeground } from './foreground';

/** Hears when the phone is back in front with the clock of another zone. Returns the function that ends it. */
export function onOtherTimeZone(listener: () => void): () => void {
  let known = clockNow();
  return onReturnToForeground(() => {
    catchUp();
    const before = known;
    known = clockNow();
    if (known !== before) listener();
  });
}

const clockNow = () => `${deviceZone()} ${isBehind()}`;

/**
 * `Intl` knows the new zone at once. The phones' engine goes on with the old one until it is asked
 * about a time that is far from all before.
 */
function catchUp(): void {
  for (let tries = 0; tries < 5 && isBehind(); tries += 1) {
    farTime += 40 * DAY;
    new Date(farTime).getHours();
  }
}

let farTime = Date.UTC(2030, 0);

function isBehind(): boolean {
  const now = Date.now();
  const offset = toWallTime(now, deviceZone()) - now;
  return offset !== -new Date(now).getTimezoneOffset() * 60_000;
}
