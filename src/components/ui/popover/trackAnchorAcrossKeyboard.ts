/**
 * Measures an anchor again while the soft keyboard moves the page. No event reports when the page has come to
 * rest, so each event is followed by several measurements.
 */
export const KEYBOARD_EVENTS = [
  'keyboardWillShow',
  'keyboardWillHide',
  'keyboardDidShow',
  'keyboardDidHide',
] as const;
export const VIEWPORT_EVENTS = ['resize', 'scroll'] as const;
/** Delays after an event, in milliseconds. The anchor is also measured at once. */
export const KEYBOARD_SETTLE_DELAYS = [16, 60, 120, 200, 300, 420] as const;

export function trackAnchorAcrossKeyboard<Timer>({
  keyboard,
  viewport,
  measure,
  setTimeout,
  clearTimeout,
}: {
  keyboard: {
    addListener(event: (typeof KEYBOARD_EVENTS)[number], listener: () => void): { remove(): void };
  };
  viewport?: {
    addEventListener(event: (typeof VIEWPORT_EVENTS)[number], listener: () => void): void;
    removeEventListener(event: (typeof VIEWPORT_EVENTS)[number], listener: () => void): void;
  };
  measure: () => void;
  setTimeout: (run: () => void, ms: number) => Timer;
  clearTimeout: (timer: Timer) => void;
}): () => void {
  let timers: Timer[] = [];
  const cancel = () => timers.forEach(clearTimeout);
  const follow = () => {
    cancel();
    measure();
    timers = KEYBOARD_SETTLE_DELAYS.map((ms) => setTimeout(measure, ms));
  };

  const subscriptions = KEYBOARD_EVENTS.map((event) => keyboard.addListener(event, follow));
  for (const event of VIEWPORT_EVENTS) viewport?.addEventListener(event, follow);
  return () => {
    cancel();
    for (const subscription of subscriptions) subscription.remove();
    for (const event of VIEWPORT_EVENTS) viewport?.removeEventListener(event, follow);
  };
}
