/** The shapes of the icons. Those of the first screens are in the first load, and the others load on demand. */
import { createListeners } from '@/utils/listeners';
import { importMaterialIcons } from './importMaterialIcons';
import { drawnIcons } from './shapes/drawn';
import { firstIcons } from './shapes/first';
import type { laterIcons } from './shapes/later';
import type { octicons } from './shapes/octicons';

export type IconName =
  keyof typeof firstIcons | keyof typeof laterIcons | keyof typeof drawnIcons | keyof typeof octicons;

/** A glyph that a plugin or the user has named, and that may not exist. `namedIcon` makes one. */
export type NamedIcon = { glyph: string; set: 'own' | 'material'; otherwise: IconName };

/** Paths with the width of their stroke. A width of 0 fills the path. */
export type IconShape = readonly (readonly [strokeWidth: number, path: string])[];

/** Size of the view box in which the icons of each set are drawn. */
const FIELD = 512;
const MATERIAL_FIELD = 24;

let shapes: Partial<Record<IconName, IconShape>> = { ...firstIcons, ...drawnIcons };
/** By name. Null until they have loaded. */
let otherShapes: ReadonlyMap<string, IconShape> | null = null;
/** By their export name, such as "mdiAccountBox". Null until they have loaded. */
let materialShapes: ReadonlyMap<string, IconShape> | null = null;
const listeners = createListeners('icon shapes');

/** Returns undefined until the shape has loaded. */
export function iconShape(icon: IconName | NamedIcon): IconShape | undefined {
  if (typeof icon === 'string') return shapes[icon];
  const set = icon.set === 'material' ? materialShapes : otherShapes;
  return set ? (set.get(icon.glyph) ?? shapes[icon.otherwise]) : undefined;
}

/**
 * Returns the size of the view box. The shape is a parameter because compiled components render again only
 * when an argument changes.
 */
export function iconField(icon: IconName | NamedIcon, shape: IconShape | undefined): number {
  const isMaterial = typeof icon !== 'string' && !!shape && materialShapes?.get(icon.glyph) === shape;
  return isMaterial ? MATERIAL_FIELD : FIELD;
}

export function watchIconShapes(listener: () => void): () => void {
  return listeners.subscribe(listener);
}

export const loadLaterIcons = loadOnce(async () => {
  const [{ laterIcons }, { octicons }] = await Promise.all([
    import('./shapes/later'),
    import('./shapes/octicons'),
  ]);
  shapes = { ...shapes, ...laterIcons, ...octicons };
});

/** Loads all glyphs of the icon set, of which the app itself uses only a few. */
const loadOtherIcons = loadOnce(async () => {
  // The fallback for an unknown name may be among the later icons.
  const [{ otherIcons }] = await Promise.all([import('./shapes/other'), loadLaterIcons()]);
  otherShapes = new Map(Object.entries(otherIcons));
});

/** Loads almost a megabyte, for the few plugins that name one of these icons. */
const loadMaterialIcons = loadOnce(async () => {
  const [glyphs] = await Promise.all([importMaterialIcons(), loadLaterIcons()]);
  const loaded = new Map<string, IconShape>();
  for (const [name, path] of Object.entries(glyphs)) {
    if (typeof path === 'string') loaded.set(name, [[0, path]]);
  }
  materialShapes = loaded;
});

function loadOnce(load: () => Promise<void>): () => Promise<void> {
  let loading: Promise<void> | null = null;
  return () => {
    loading ??= load().then(listeners.emit, () => {
      // The next missing icon starts another attempt.
      loading = null;
    });
    return loading;
  };
}

const LOADERS = { used: loadLaterIcons, own: loadOtherIcons, material: loadMaterialIcons };

/** Loads the set that contains a missing icon. */
export function loadIconShapes(set: keyof typeof LOADERS): Promise<void> {
  return LOADERS[set]();
}
