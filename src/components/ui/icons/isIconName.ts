import names from './iconNames.json';
import type { IconName } from './iconShapes';
import { drawnIcons } from './shapes/drawn';

const known: ReadonlySet<string> = new Set([...names.first, ...names.later, ...Object.keys(drawnIcons)]);

/** For names from outside, such as the icon that a plugin asks for: the app holds only the icons that it uses. */
export function isIconName(name: string): name is IconName {
  return known.has(name);
}

export const knownIconNames: readonly IconName[] = [...known].filter(isIconName).sort();
