import names from './iconNames.json';
import type { AskedIcon, IconName } from './iconShapes';
import { drawnIcons } from './shapes/drawn';

const known: ReadonlySet<string> = new Set([...names.first, ...names.later, ...Object.keys(drawnIcons)]);

/** Whether the app uses the icon itself. For names from outside, `askedIcon` knows all glyphs. */
function isIconName(name: string): name is IconName {
  return known.has(name);
}

export const knownIconNames: readonly IconName[] = [...known].filter(isIconName).sort();

/** Names a glyph of Material Design Icons, such as "mci:account-box". */
const MATERIAL_PREFIX = 'mci:';

/** The icon that a plugin or the user names; `otherwise` stands in where there is no such glyph. */
export function askedIcon(name: string | undefined, otherwise: IconName): IconName | AskedIcon {
  if (!name) return otherwise;
  if (name.startsWith(MATERIAL_PREFIX)) {
    return { asked: materialExport(name.slice(MATERIAL_PREFIX.length)), set: 'material', otherwise };
  }
  return isIconName(name) ? name : { asked: name, set: 'own', otherwise };
}

/** "account-box" is exported as `mdiAccountBox`. */
function materialExport(name: string): string {
  return `mdi-${name}`.replace(/-(.?)/g, (_, first: string) => first.toUpperCase());
}
