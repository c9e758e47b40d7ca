import { deviceTimeZone } from './timeZone';
import { visibleInterval } from './visibleInterval';

const CHECK_EVERY_MS = 10_000;

/**
 * Calls back when the device's day or time zone has changed, which browsers don't announce. While the app is hidden, it
 * waits for the return. Returns the function that ends it.
 */
export function watchCalendar(onChange: () => void): () => void {
  let known = dayAndZone();
  const check = () => {
    const current = dayAndZone();
    if (current === known) return;
    known = current;
    onChange();
  };
  return visibleInterval(check, CHECK_EVERY_MS);
}

const dayAndZone = () => `${new Date().toDateString()} ${deviceTimeZone()}`;
