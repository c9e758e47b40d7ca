/** Pages through a gallery, and resolves the images near the current one. */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { onAnyMachineReturn } from '@/sync/machines/machineReturns';
import {
  clampGalleryIndex,
  type GalleryItem,
  type GalleryStep,
  galleryLoadWindow,
  stepGalleryIndex,
} from './galleryModel';
import type { ResolvedImage } from './imageSources';

/**
 * Images in full size take megabytes each. Those further away are dropped, and resolved again when the reader returns.
 */
const KEPT_AROUND = 8;

export type GalleryCursor = {
  index: number;
  count: number;
  /** Each of these is undefined until it has been resolved. */
  current?: ResolvedImage;
  prevUri?: string;
  nextUri?: string;
  currentFailed: boolean;
  canPrev: boolean;
  canNext: boolean;
  go: (delta: GalleryStep) => void;
};

export function useGalleryCursor({
  items,
  initialIndex,
  initial,
  resolve,
}: {
  items: readonly GalleryItem[];
  initialIndex: number;
  /** The first image, if it is already known. */
  initial?: ResolvedImage;
  resolve: (item: GalleryItem, signal: AbortSignal) => Promise<ResolvedImage>;
}): GalleryCursor {
  const count = items.length;
  // Index and direction share one state, so the load window is never computed from a new index and
  // an old direction.
  const [{ index, direction }, move] = useState(() => ({
    index: clampGalleryIndex(initialIndex, count),
    direction: 1 as GalleryStep,
  }));
  // Keyed by position in `items`. A missing entry is still loading or was never requested, while
  // "failed" prevents another request until the entry is removed.
  const [images, setImages] = useState<ReadonlyMap<number, ResolvedImage | 'failed'>>(
    () => new Map(initial && [[index, initial]]),
  );
  const loads = useRef(new Map<number, AbortController>());
  // Calls the latest `resolve` without making it a dependency, so a new function on each render
  // doesn't run the effect again.
  const load = useEffectEvent(resolve);

  useEffect(() => {
    const wanted = galleryLoadWindow(index, count, direction);
    for (const [at, controller] of loads.current) {
      if (wanted.includes(at)) continue;
      controller.abort();
      // Without this, `loads.current.has(at)` would block a new request when the reader comes
      // back.
      loads.current.delete(at);
    }
    for (const at of wanted) {
      const item = items[at];
      if (!item || images.has(at) || loads.current.has(at)) continue;
      const controller = new AbortController();
      loads.current.set(at, controller);
      const settle = (image: ResolvedImage | 'failed') => {
        // An aborted request can still settle. By then, a newer one may be registered at the same
        // position, and its entry must stay.
        if (controller.signal.aborted) return;
        loads.current.delete(at);
        setImages((current) => {
          // The distance counts from the image that has just settled: one at 20 keeps 12 to 28 and
          // drops 11 and 29.
          const near = [...current].filter(([other]) => Math.abs(other - at) <= KEPT_AROUND);
          return new Map(near).set(at, image);
        });
      };
      load(item, controller.signal).then(settle, () => settle('failed'));
    }
  }, [index, direction, items, count, images]);

  // Images that a machine couldn't provide are requested again.
  useEffect(
    () =>
      onAnyMachineReturn(() =>
        setImages((current) => new Map([...current].filter(([, image]) => image !== 'failed'))),
      ),
    [],
  );

  // Kept apart from the loading effect, whose cleanup would run at each step and cancel requests
  // that are still wanted.
  useEffect(() => {
    const running = loads.current;
    return () => {
      for (const controller of running.values()) controller.abort();
      running.clear();
    };
  }, []);

  const resolvedAt = (at: number) => {
    const image = images.get(at);
    return image === 'failed' ? undefined : image;
  };
  return {
    index,
    count,
    current: resolvedAt(index),
    prevUri: resolvedAt(index - 1)?.uri,
    nextUri: resolvedAt(index + 1)?.uri,
    currentFailed: images.get(index) === 'failed',
    canPrev: stepGalleryIndex(index, count, -1) !== null,
    canNext: stepGalleryIndex(index, count, 1) !== null,
    // Works from the current state, so two quick calls move two pages. At either end the index
    // stays, but the direction still changes.
    go: (delta) =>
      move((current) => ({
        index: stepGalleryIndex(current.index, count, delta) ?? current.index,
        direction: delta,
      })),
  };
}
