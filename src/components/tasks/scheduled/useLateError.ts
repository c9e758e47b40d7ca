import { useState } from 'react';

/** Delays an error until its field loses the focus, since an incomplete date is not a mistake yet. */
export function useLateError(error: string | undefined) {
  const [isLeft, setLeft] = useState(false);
  const shown = isLeft ? error : undefined;
  return {
    error: shown,
    field: { error: shown, onFocus: () => setLeft(false), onBlur: () => setLeft(true) },
  };
}
