import { useState } from 'react';

/** An error that waits until its field is left: half a date is no mistake yet. */
export function useLateError(error: string | undefined) {
  const [isLeft, setLeft] = useState(false);
  const shown = isLeft ? error : undefined;
  return {
    error: shown,
    field: { error: shown, onFocus: () => setLeft(false), onBlur: () => setLeft(true) },
  };
}
