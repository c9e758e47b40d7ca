import { useRef, useState } from 'react';

export type OriginalState = 'none' | 'available' | 'loading' | 'loaded' | 'failed';

type Load = { of: string; state: OriginalState; original?: string };

/** Shows `uri` until the full-size image is requested and has loaded. */
export function usePreviewOriginal(uri: string, loadOriginal?: () => Promise<string>) {
  const [latest, setLatest] = useState<Load | null>(null);
  const inFlight = useRef<{ of: string; original: Promise<string> }>(null);
  const load = latest?.of === uri ? latest : null;
  const state = load?.state ?? (loadOriginal ? 'available' : 'none');
  const shownUri = load?.original ?? uri;

  /** Rejects when the image can't be loaded. Callers during a load share its promise. */
  const ensureOriginal = (): Promise<string> => {
    if (!loadOriginal || state === 'loaded') return Promise.resolve(shownUri);
    if (inFlight.current?.of === uri) return inFlight.current.original;
    const settle = (result: Omit<Load, 'of'>) => {
      if (inFlight.current?.of === uri) inFlight.current = null;
      setLatest((current) => (current?.of === uri ? { of: uri, ...result } : current));
    };
    setLatest({ of: uri, state: 'loading' });
    const original = loadOriginal();
    inFlight.current = { of: uri, original };
    original.then(
      (loaded) => settle({ state: 'loaded', original: loaded }),
      () => settle({ state: 'failed' }),
    );
    return original;
  };

  return {
    uri: shownUri,
    state,
    ensureOriginal,
    // The button shows a failure.
    viewOriginal: () => void ensureOriginal().catch(() => {}),
  };
}
