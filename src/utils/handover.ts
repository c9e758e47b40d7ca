/**
 * Passes state from a view to the one that replaces it, as when a finished message replaces its streamed text. The old
 * view leaves here what only it knows, and the new one takes it at once.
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
