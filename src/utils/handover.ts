/**
 * A view that is drawn anew elsewhere, as when a finished message takes the place of its streamed text, would lose what
 * only the old view knows. That one leaves it here, and the one that follows at once takes it over.
 */
const KEPT_MS = 300;

export function createHandover<State>() {
  const left = new Map<string, State>();
  return {
    /** `place` names what the view shows, and is the same for both. */
    leave(place: string, state: State): void {
      left.set(place, state);
      setTimeout(() => {
        if (left.get(place) === state) left.delete(place);
      }, KEPT_MS);
    },
    take(place: string): State | undefined {
      const state = left.get(place);
      left.delete(place);
      return state;
    },
  };
}
