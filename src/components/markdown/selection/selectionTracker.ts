/**
 * Interprets a text field's selection events. Platforms report neither when a handle is dragged nor when it is
 * released, and before the first selection is made they report carets that nobody set.
 */
import { elapsedSince } from '@/utils/clock';
import { type SelectionRange, sameRange } from './selectionRange';

const SELECTION_DRAG_SETTLE_MS = 180;
const LIFTED_SETTLE_MS = 60;
/** How long a field may go on reporting its old selection after it was given a new one. */
const FORCED_GRACE_MS = 500;

export type SelectionListener = {
  onSelectionChange(range: SelectionRange, dragging: boolean): void;
  onSelectionDragChange(dragging: boolean, range: SelectionRange): void;
  /** The selection that the field must show; null leaves it to the user again. */
  onForce(range: SelectionRange | null): void;
};

export function createSelectionTracker(initial: SelectionRange, listener: SelectionListener) {
  let phase: 'starting' | 'forced' | 'accepted' | 'dragging' = 'starting';
  let last = initial;
  let forcedAt = 0;
  let settleTimer: ReturnType<typeof setTimeout> | undefined;

  function settleAfter(ms: number): void {
    clearTimeout(settleTimer);
    settleTimer = setTimeout(() => {
      phase = 'accepted';
      listener.onSelectionDragChange(false, last);
      listener.onSelectionChange(last, false);
    }, ms);
  }

  return {
    /** Called once the platform has selected the initial range, or failed to. */
    begun(selected: boolean): void {
      if (phase === 'dragging') return;
      phase = selected ? 'accepted' : 'forced';
      if (selected) return;
      forcedAt = Date.now();
      listener.onForce(initial);
    },

    selected(range: SelectionRange): void {
      if (phase === 'forced') {
        if (!sameRange(range, initial) && elapsedSince(forcedAt) < FORCED_GRACE_MS) return;
        phase = 'accepted';
        listener.onForce(null);
      } else if (phase === 'starting') {
        if (sameRange(range, initial)) phase = 'accepted';
      } else if (!sameRange(range, last)) {
        if (phase === 'accepted') listener.onSelectionDragChange(true, range);
        phase = 'dragging';
        settleAfter(SELECTION_DRAG_SETTLE_MS);
      }
      last = range;
      listener.onSelectionChange(range, phase === 'dragging');
    },

    lifted(): void {
      if (phase === 'dragging') settleAfter(LIFTED_SETTLE_MS);
    },

    stop(): void {
      clearTimeout(settleTimer);
    },
  };
}
