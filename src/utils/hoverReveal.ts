/** Hover with a grace period: the pointer may leave for a moment without ending it. */
type HoverState = { readonly hovered: boolean; readonly hidePending: boolean };

export type HoverEvent = { type: 'enter' | 'moveInside' | 'leave' | 'moveOutside' | 'timer' | 'reset' };

export const HOVER_HIDE_DELAY_MS = 120;

export const INITIAL_HOVER_STATE: HoverState = { hovered: false, hidePending: false };
/**
 * Shared constants let the reducer's result be compared by identity, and `hidePending` is true
 * here only together with `hovered`.
 */
const HOVERED: HoverState = { hovered: true, hidePending: false };
const HIDE_PENDING: HoverState = { hovered: true, hidePending: true };

/** Returns the same object when nothing changes. */
export function reduceHover(state: HoverState, event: HoverEvent): HoverState {
  const { hovered, hidePending } = state;
  switch (event.type) {
    case 'enter':
    case 'moveInside':
      return hovered && !hidePending ? state : HOVERED;
    case 'leave':
    case 'moveOutside':
      // While a hide is pending, a further leave returns the same object, so the running timer is
      // not restarted.
      return hovered && !hidePending ? HIDE_PENDING : state;
    case 'timer':
      // A timer event with no hide pending changes nothing.
      return hidePending ? INITIAL_HOVER_STATE : state;
    case 'reset':
      return hovered ? INITIAL_HOVER_STATE : state;
    default:
      return state;
  }
}

export type HoverControllerOptions<Timer> = {
  hideDelayMs: number;
  onHoveredChange: (hovered: boolean) => void;
  setTimer: (run: () => void, ms: number) => Timer;
  clearTimer: (timer: Timer) => void;
};

export type HoverController = {
  dispatch(event: HoverEvent): void;
  readonly state: HoverState;
  /**
   * Cancels a pending hide without reporting an end; `state` keeps its value.
   */
  dispose(): void;
};

export function createHoverController<Timer>({
  hideDelayMs,
  onHoveredChange,
  setTimer,
  clearTimer,
}: HoverControllerOptions<Timer>): HoverController {
  let state = INITIAL_HOVER_STATE;
  // The wrapper object tells "no timer" apart from handles that are themselves falsy, such as 0.
  let hiding: { timer: Timer } | null = null;

  const stopHiding = () => {
    if (hiding) clearTimer(hiding.timer);
    hiding = null;
  };
  const dispatch = (event: HoverEvent) => {
    const before = state;
    state = reduceHover(before, event);
    if (state === before) return;
    // With no delay, the nested dispatch ends the hover and reports it. Returning right there
    // matters: going on would compare with the outer `before` and report `false` a second time.
    if (!state.hidePending) stopHiding();
    else if (hideDelayMs <= 0) return dispatch({ type: 'timer' });
    else
      hiding = {
        timer: setTimer(() => {
          // Cleared first, so that the dispatch does not call `clearTimer` for a timer that has
          // already fired.
          hiding = null;
          dispatch({ type: 'timer' });
        }, hideDelayMs),
      };
    // Moving between hovered and hide pending leaves `hovered` true, so a brief exit is not
    // reported.
    if (state.hovered !== before.hovered) onHoveredChange(state.hovered);
  };

  return {
    dispatch,
    // A getter, since a plain property would keep the initial state.
    get state() {
      return state;
    },
    dispose: stopHiding,
  };
}
