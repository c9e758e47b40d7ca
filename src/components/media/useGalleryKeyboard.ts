import { useEffect, useEffectEvent } from 'react';
import { topLayer } from '@/components/ui/layer/layerFocus';
import { layerHost } from '@/components/ui/layer/layerHost';
import type { GalleryStep } from './galleryModel';

const STEPS: ReadonlyMap<string, GalleryStep> = new Map([
  ['ArrowLeft', -1],
  ['ArrowRight', 1],
]);

/** Elements that use the arrow keys themselves. */
const TAKES_ARROWS = 'input, textarea, select, audio, video, [contenteditable], [role=slider]';

/** Pages with the arrow keys. `nav` is null when there is nothing to page. Phones have no such keys. */
export function useGalleryKeyboard(nav: { go: (delta: GalleryStep) => void } | null, active: boolean): void {
  const go = useEffectEvent((delta: GalleryStep) => nav?.go(delta));
  const isListening = active && nav !== null;

  useEffect(() => {
    if (!isListening) return;
    // A dialog on top of the gallery receives the keys instead.
    const ownLayer = topLayer();
    const turn = (event: KeyboardEvent) => {
      const step = STEPS.get(event.key);
      const isCombined = event.altKey || event.ctrlKey || event.metaKey || event.shiftKey;
      if (!step || isCombined || event.defaultPrevented || topLayer() !== ownLayer) return;
      if (event.target instanceof Element && event.target.closest(TAKES_ARROWS)) return;
      event.preventDefault();
      go(step);
    };
    // Key events within a layer don't reach the document.
    const stop = new AbortController();
    document.addEventListener('keydown', turn, { signal: stop.signal });
    layerHost().addEventListener('keydown', turn, { signal: stop.signal });
    return () => stop.abort();
  }, [isListening]);
}
