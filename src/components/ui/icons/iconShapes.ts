/** The shapes of the icons: those of the first screens at hand, the others loaded when first asked for. */
import { createListeners } from '@/utils/listeners';
import { drawnIcons } from './shapes/drawn';
import { firstIcons } from './shapes/first';
import type { laterIcons } from './shapes/later';

export type IconName = keyof typeof firstIcons | keyof typeof laterIcons | keyof typeof drawnIcons;

/** A glyph that a plugin or the user names, which may not exist. `askedIcon` makes one. */
export type AskedIcon = { asked: string; set: 'own' | 'material'; otherwise: IconName };

/** Paths, each with the width of its stroke; 0 fills it. */
export type IconShape = readonly (readonly [strokeWidth: number, path: string])[];

/** Width and height of the field on which the icons of each set are drawn. */
const FIELD = 512;
const MATERIAL_FIELD = 24;

let shapes: Partial<Record<IconName, IconShape>> = { ...firstIcons, ...drawnIcons };
/** By name. Null until one of them has been asked for. */
let otherShapes: ReadonlyMap<string, IconShape> | null = null;
/** By the names of their package, such as "mdiAccountBox". Null until one of them has been asked for. */
let materialShapes: ReadonlyMap<string, IconShape> | null = null;
const listeners = createListeners('icon shapes');

/** Undefined while it is not at hand. */
export function iconShape(icon: IconName | AskedIcon): IconShape | undefined {
  if (typeof icon === 'string') return shapes[icon];
  const set = icon.set === 'material' ? materialShapes : otherShapes;
  return set ? (set.get(icon.asked) ?? shapes[icon.otherwise]) : undefined;
}

/** Takes the shape that is drawn: compiled components render again only for what they pass. */
export function iconField(icon: IconName | AskedIcon, shape: IconShape | undefined): number {
  const isMaterial = typeof icon !== 'string' && !!shape && materialShapes?.get(icon.asked) === shape;
  return isMaterial ? MATERIAL_FIELD : FIELD;
}

export function watchIconShapes(listener: () => void): () => void {
  return listeners.subscribe(listener);
}

export const loadLaterIcons = loadOnce(async () => {
  const { laterIcons } = await import('./shapes/later');
  shapes = { ...shapes, ...laterIcons };
});

/** Every glyph of the icon set, far more than the app uses itself. */
const loadOtherIcons = loadOnce(async () => {
  // The one that stands in for an unknown name may be among those that come later.
  const [{ otherIcons }] = await Promise.all([import('./shapes/other'), loadLaterIcons()]);
  otherShapes = new Map(Object.entries(otherIcons));
});

/** Almost a megabyte, for the few plugins that name one of them. */
const loadMaterialIcons = loadOnce(async () => {
  const [glyphs] = await Promise.all([import('@mdi/js'), loadLaterIcons()]);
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
      // The next icon to be missed tries again.
      loading = null;
    });
    return loading;
  };
}

const LOADERS = { used: loadLaterIcons, own: loadOtherIcons, material: loadMaterialIcons };

/** Loads the set to which an icon belongs that was missing. */
export function loadIconShapes(set: keyof typeof LOADERS): Promise<void> {
  return LOADERS[set]();
}
