import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createSelectionTracker } from './selectionTracker';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const upTo = (end: number) => ({ start: 0, end });

function track() {
  const events: string[] = [];
  const tracker = createSelectionTracker(upTo(10), {
    onSelectionChange: ({ end }, dragging) => events.push(dragging ? `drags to ${end}` : `rests at ${end}`),
    onSelectionDragChange: (dragging) => events.push(dragging ? 'grabbed' : 'let go'),
    onForce: (range) => events.push(range ? 'forced' : 'free'),
  });
  const after = (ms: number) => {
    vi.advanceTimersByTime(ms);
    return events.splice(0);
  };
  return { tracker, after };
}

it('settles a drag 180 ms after its last move, or 60 ms after the finger has lifted', () => {
  const { tracker, after } = track();
  tracker.begun(true);
  tracker.selected(upTo(12));
  expect(after(100)).toEqual(['grabbed', 'drags to 12']);
  tracker.selected(upTo(14));
  expect(after(179)).toEqual(['drags to 14']);
  expect(after(1)).toEqual(['let go', 'rests at 14']);

  tracker.selected(upTo(16));
  tracker.lifted();
  expect(after(60)).toEqual(['grabbed', 'drags to 16', 'let go', 'rests at 16']);
});

it('does not mistake a caret before the first selection for a drag', () => {
  const { tracker, after } = track();
  for (const end of [0, 10, 11]) tracker.selected(upTo(end));
  tracker.stop();
  expect(after(1000)).toEqual(['rests at 0', 'rests at 10', 'grabbed', 'drags to 11']);
});

it.each([
  [499, 3, []],
  [500, 3, ['free', 'rests at 3']],
  [0, 10, ['free', 'rests at 10']],
])('%i ms after forcing, a selection up to %i gives %j', (ms, end, events) => {
  const { tracker, after } = track();
  tracker.begun(false);
  expect(after(ms)).toEqual(['forced']);
  tracker.selected(upTo(end));
  expect(after(0)).toEqual(events);
});
