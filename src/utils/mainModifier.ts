/** The main modifier key of shortcuts, which texts write as on a Mac. */
import { isMacOS } from './tauri';

const MAC_SIGN = '⌘';

export function mainModifier(): string {
  return isMacOS() ? MAC_SIGN : 'Ctrl';
}

/** The text with the key's name on this system: "⌘+Enter" and "⌘N" become "Ctrl+Enter" and "Ctrl+N" on others than a Mac. */
export function withMainModifier(text: string): string {
  return isMacOS() ? text : text.replace(/⌘\+?/g, `${mainModifier()}+`);
}
