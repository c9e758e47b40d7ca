import { useEffect, useState } from 'react';
import { watchAppState, watchWindowBlur } from '@/platform/appState';
import { RevealController, type RevealedValue } from '@/sync/vault/RevealController';

/** The value of a vault entry that is on screen. It is hidden once its page, the app or its machine is no longer in front. */
export function useRevealedValue(machineId: string | undefined, focused: boolean) {
  const [revealed, setRevealed] = useState<RevealedValue | null>(null);
  const [values] = useState(() => createValues(setRevealed));
  // biome-ignore lint/correctness/useExhaustiveDependencies: a value of another machine must not stay
  useEffect(() => {
    if (!focused) return;
    const stopWatching = watchAppState((active) => {
      if (!active) values.hideAll();
    });
    const stopBlurWatch = watchWindowBlur(values.hideAll);
    return () => {
      stopWatching();
      stopBlurWatch();
      values.hideAll();
    };
  }, [values, machineId, focused]);
  return { revealed, ...values };
}

function createValues(onChange: (revealed: RevealedValue | null) => void) {
  const controller = new RevealController(onChange);
  let hides = 0;
  return {
    hideAll: () => {
      hides++;
      controller.hideAll();
    },
    /** Returns the function that shows the value once it has arrived, unless everything was hidden meanwhile. */
    expect: (id: string) => {
      const before = hides;
      return (value: string) => {
        if (hides === before) controller.show(id, value);
      };
    },
  };
}
