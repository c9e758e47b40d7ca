import { useState } from 'react';

export type OriginalState = 'none' | 'available' | 'loading' | 'loaded' | 'failed';

/** Shows `uri` until the full-size image is asked for and has come. */
export function usePreviewOriginal(uri: string, loadOriginal?: () => Promise<string>) {
  const [asked, setAsked] = useState<{ of: string; state: OriginalState; original?: string } | null>(null);
  const current = asked?.of === uri ? asked : null;
  const state = current?.state ?? (loadOriginal ? 'available' : 'none');

  const viewOriginal = () => {
    if (!loadOriginal || state === 'loading') return;
    const settle = (result: { state: OriginalState; original?: string }) =>
      setAsked((latest) => (latest?.of === uri ? { of: uri, ...result } : latest));
    setAsked({ of: uri, state: 'loading' });
    loadOriginal().then(
      (original) => settle({ state: 'loaded', original }),
      () => settle({ state: 'failed' }),
    );
  };
  return { uri: current?.original ?? uri, state, viewOriginal };
}
