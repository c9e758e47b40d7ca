import { useLayoutEffect, useState } from 'react';
import { useLatest } from '@/loading/useLatest';
import { createHandover } from '@/utils/handover';

/**
 * Returns a hook like `useState`, for what the user has chosen in an interface, such as a tab. The interface is mounted
 * again when its reply is complete, and then goes on with it. `place` identifies the view.
 */
export function handedState<State>(initial: State) {
  const states = createHandover<State>();
  return function useHandedState(place: string) {
    const [state, setState] = useState(initial);
    const latest = useLatest(state);
    useLayoutEffect(() => {
      const previous = states.take(place);
      if (previous !== undefined) setState(previous);
      return () => {
        if (latest.current !== initial) states.leave(place, latest.current);
      };
    }, [place, latest]);
    return [state, setState] as const;
  };
}
