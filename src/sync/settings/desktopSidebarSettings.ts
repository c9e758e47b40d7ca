/** What the user wants of the desktop sidebar, and what it shows in a given place. */
import { isJsonObject } from '@/utils/json';

/** "rail" is the wish to see the icon rail alone; the width is that of the panel beside it, null for the standard one. */
export type DesktopSidebarIntent = { mode: 'auto' | 'rail'; width: number | null };

export const DEFAULT_DESKTOP_SIDEBAR_INTENT: Readonly<DesktopSidebarIntent> = Object.freeze({
  mode: 'auto',
  width: null,
});

/** Brings a stored sidebar of any form into the current one, so that it never costs the other local settings. */
export function migrateDesktopSidebarSettings(stored: unknown): unknown {
  if (!isJsonObject(stored) || stored.desktopSidebar === undefined) return stored;
  const { mode, width } = isJsonObject(stored.desktopSidebar) ? stored.desktopSidebar : {};
  const intent: DesktopSidebarIntent = {
    mode: mode === 'rail' ? 'rail' : DEFAULT_DESKTOP_SIDEBAR_INTENT.mode,
    width: typeof width === 'number' ? width : DEFAULT_DESKTOP_SIDEBAR_INTENT.width,
  };
  return { ...stored, desktopSidebar: intent };
}

/** The wish for the rail holds only where the panel lists personas: elsewhere the panel is the only way on. */
export function effectiveSidebarMode(
  intent: DesktopSidebarIntent,
  context: { wobbaShell: boolean; wobbaLive: boolean; settingsRoute: boolean },
): DesktopSidebarIntent['mode'] {
  const listsPersonas = context.wobbaShell && context.wobbaLive && !context.settingsRoute;
  return listsPersonas ? intent.mode : 'auto';
}
