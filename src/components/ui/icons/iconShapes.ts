/** The shapes of the icons: those of the first screens at hand, the others loaded when first asked for. */
import { createListeners } from '@/utils/listeners';
import { drawnIcons } from './shapes/drawn';
import { firstIcons } from './shapes/first';
import type { laterIcons } from './shapes/later';

export type IconName = keyof typeof firstIcons | keyof typeof laterIcons | keyof typeof drawnIcons;

/** Paths on a field of 512 by 512, each with the width of its stroke; 0 fills it. */
export type IconShape = readonly (readonly [strokeWidth: number, path: string])[];

let shapes: Partial<Record<IconName, IconShape>> = { ...firstIcons, ...drawnIcons };
let loading: Promise<void> | null = null;
const listeners = createListeners('icon shapes');

export function iconShape(name: IconName): IconShape | undefined {
  return shapes[name];
}

export function watchIconShapes(listener: () => void): () => void {
  return listeners.subscribe(listener);
}

export function loadLaterIcons(): Promise<void> {
  loading ??= import('./shapes/later').then(
    ({ laterIcons }) => {
      shapes = { ...shapes, ...laterIcons };
      listeners.emit();
    },
    () => {
      // The next icon to be missed tries again.
      loading = null;
    },
  );
  return loading;
}
