/** Tracks what is open over the page, so that the app's other gestures and its notices can wait meanwhile. */
import { useEffect, useState } from 'react';
import { create } from 'zustand';

type OverlayState = {
  open: ReadonlyMap<string, true>;
  add(id: string): void;
  remove(id: string): void;
};

let lastId = 0;
const nextId = () => `ov-${++lastId}`;

export const useOverlayStore = create<OverlayState>()((set) => ({
  open: new Map(),
  add: (id) => set((state) => (state.open.has(id) ? state : { open: new Map(state.open).set(id, true) })),
  remove: (id) =>
    set((state) =>
      state.open.has(id) ? { open: new Map([...state.open].filter(([other]) => other !== id)) } : state,
    ),
}));

/** Reads the state at the moment of a gesture, without a subscription. `own` is how many overlays the caller has open. */
export function overlayActive(own = 0): boolean {
  return useOverlayStore.getState().open.size > own;
}

export function useOverlayActive(): boolean {
  return useOverlayStore(({ open }) => open.size > 0);
}

export function useRegisterOverlay(active: boolean): void {
  const [id] = useState(nextId);
  useEffect(() => {
    if (!active) return;
    const { add, remove } = useOverlayStore.getState();
    add(id);
    return () => remove(id);
  }, [id, active]);
}
