import { useRef, useState } from 'react';

export type OriginalState = 'none' | 'available' | 'loading' | 'loaded' | 'failed';

type Load = { of: string; state: OriginalState; original?: string };

/** Shows `uri` until the full-size image is asked for and has come. */
export function usePreviewOriginal(uri: string, loadOriginal?: () => Promise<string>) {
  const [latest, setLatest] = useState<Load | null>(null);
  const inFlight = useRef<{ of: string; original: Promise<string> }>(null);
  const load = latest?.of === uri ? latest : null;
  const state = load?.state ?? (loadOriginal ? 'available' : 'none');
  const shownUri = load?.original ?? uri;

  /** Fails when it can't be had. Who asks while it is on its way waits for the same load. */
  const ensureOriginal = (): Promise<string> => {
    if (!loadOriginal || state === 'loaded') return Promise.resolve(shownUri);
    if (inFlight.current?.of === uri) return inFlight.current.original;
    const settle = (result: Omit<Load, 'of'>) => {
      if (inFlight.current?.of === uri) inFlight.current = null;
      setLatest((held) => (held?.of === uri ? { of: uri, ...result } : held));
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
    // The button tells of a failure.
    viewOriginal: () => void ensureOriginal().catch(() => {}),
  };
}
