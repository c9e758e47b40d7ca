// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import {
  cancelStoppingSpeechToText,
  dismissSpeechToTextError,
  getStoppingStartedAt,
  retrySpeechToText,
  stopSpeechToText,
} from '@/realtime/RealtimeSession';
import { storage } from '@/sync/store/storage';
import '@/theme/themeBootstrap';
import { DictationBar } from './DictationBar';
import { recordedTime, WAVEFORM_BARS, waveformBar } from './voiceDisplay';

// Hoisted above the imports, because the imported modules may read these globals as soon as they
// load. The second one tells React that updates are wrapped in `act`.
vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});

// With `spy`, the real functions still run and their calls are recorded.
vi.mock('@/realtime/RealtimeSession', { spy: true });
// The test's document reports a cancelled animation as an error.
vi.mock('@/components/ui/Pulse', () => ({ Pulse: () => null }));
// Clears the recorded calls only; a mocked return value stays.
beforeEach(() => vi.clearAllMocks());

/**
 * The keys are the names that the table below expects.
 */
const CALLS = {
  stop: stopSpeechToText,
  retry: retrySpeechToText,
  cancel: cancelStoppingSpeechToText,
  dismiss: dismissSpeechToTextError,
};

/** What a press of the bar, or of its close button, calls. */
async function press(
  target: 'press' | 'close',
  variant: 'full' | 'sidebar',
  status: 'connecting' | 'connected' | 'error',
  mode: 'idle' | 'speaking',
): Promise<string[]> {
  // Set before rendering, so that the bar's first render already shows this state.
  await act(async () => storage.setState({ realtimeStatus: status, realtimeMode: mode }));
  const host = document.body.appendChild(document.createElement('div'));
  const root = createRoot(host);
  // Also runs when an expectation fails. A test calls `press` twice, so two bars are mounted until
  // it ends; the query below therefore searches its own host and not the document.
  onTestFinished(async () => {
    await act(async () => root.unmount());
    host.remove();
  });
  await act(async () => root.render(<DictationBar variant={variant} />));
  // If the button isn't there, nothing is clicked and the result is an empty list.
  await act(async () => host.querySelector<HTMLElement>(`[data-testid="voice-status-${target}"]`)?.click());
  return Object.entries(CALLS).flatMap(([name, call]) =>
    vi.mocked(call).mock.calls.length > 0 ? [name] : [],
  );
}

// The rows with 2000 and 3000 lie on either side of the moment when a press of the bar may cancel.
// The close button cancels at 0 ms already.
test.each([
  ['press', 'connecting', 'idle', 0, []],
  ['press', 'connected', 'speaking', 0, ['stop']],
  ['press', 'error', 'idle', 0, ['retry']],
  ['press', 'connecting', 'speaking', 2000, []],
  ['press', 'connecting', 'speaking', 3000, ['cancel']],
  ['close', 'connecting', 'speaking', 0, ['cancel']],
  ['close', 'error', 'idle', 0, ['dismiss']],
] as const)(
  '%s, while %s and %s, %s ms into a stop, calls %j',
  async (target, status, mode, runFor, calls) => {
    // Makes the stop seem to have begun `runFor` ms ago, without waiting.
    vi.mocked(getStoppingStartedAt).mockReturnValue(Date.now() - runFor);
    expect(await press(target, 'full', status, mode)).toEqual(calls);
    // Otherwise the calls of the full bar would count for the sidebar too. The mocked start time
    // survives this.
    vi.clearAllMocks();
    expect(await press(target, 'sidebar', status, mode)).toEqual(calls);
  },
);

test('the time reads in minutes and seconds', () => {
  // Negative time is raised to zero, and part of a second is dropped: 7999 ms is 7 seconds. 750
  // seconds are 12 minutes and 30 seconds.
  expect([-5, 7999, 65_000, 750_000].map(recordedTime)).toEqual(['0:00', '0:07', '1:05', '12:30']);
});

test('the bars are higher in the middle and with a louder voice', () => {
  const heights = (level: number) =>
    Array.from({ length: WAVEFORM_BARS }, (_, index) => waveformBar(index, level).height);
  // Of the indexes 0 to 55, 27 is next to the middle.
  const [silent, loud] = [heights(0), heights(1)];
  expect([silent[0], silent[27], silent[55]]).toEqual([6, 8, 6]);
  expect([loud[0], loud[27], loud[55]]).toEqual([15, 33, 13]);
  // The wobble moves the peak away from the exact middle: the highest bar is 38, while bar 27 has
  // 33.
  expect([Math.min(...loud), Math.max(...loud)]).toEqual([10, 38]);
});
