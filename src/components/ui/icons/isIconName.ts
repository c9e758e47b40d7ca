import names from './iconNames.json';
import type { IconName, NamedIcon } from './iconShapes';
import { drawnIcons } from './shapes/drawn';

const known: ReadonlySet<string> = new Set([...names.first, ...names.later, ...Object.keys(drawnIcons)]);

/** Whether the app itself uses the icon. For a name from outside, use `namedIcon`, which knows all glyphs. */
function isIconName(name: string): name is IconName {
  return known.has(name);
}

/** The prefix of names from Material Design Icons, such as "mci:account-box". */
const MATERIAL_PREFIX = 'mci:';

/** Returns the icon that a plugin or the user has named. `otherwise` is shown if there is no such glyph. */
export function namedIcon(name: string | undefined, otherwise: IconName): IconName | NamedIcon {
  if (!name) return otherwise;
  if (name.startsWith(MATERIAL_PREFIX)) {
    return { glyph: materialExport(name.slice(MATERIAL_PREFIX.length)), set: 'material', otherwise };
  }
  return isIconName(name) ? name : { glyph: name, set: 'own', otherwise };
}

/** Returns the export name of a glyph: "account-box" is exported as `mdiAccountBox`. */
function materialExport(name: string): string {
  return `mdi-${name}`.replace(/-(.?)/g, (_, first: string) => first.toUpperCase());
}
