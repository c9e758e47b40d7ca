import { useEffect, useState } from 'react';

/** A value that disappears by itself, such as a notice. Setting a value, even the same one, restarts the time. */
export function useBriefly<Value>(
  usualMs: number,
): readonly [Value | null, (value: Value | null, forMs?: number) => void] {
  const [shown, setShown] = useState<{ value: Value; forMs: number } | null>(null);
  useEffect(() => {
    if (!shown) return;
    const timer = setTimeout(() => setShown(null), shown.forMs);
    return () => clearTimeout(timer);
  }, [shown]);
  return [
    shown?.value ?? null,
    (value, forMs = usualMs) => setShown(value === null ? null : { value, forMs }),
  ];
}
