/** Which commands the palette shows for a query, and under which headings. */
import type { IconName } from '@/components/ui/icons/Icon';
import { t } from '@/text';

export type PaletteCommand = {
  id: string;
  title: string;
  subtitle?: string;
  icon?: IconName;
  /** The heading that it stands under. */
  category?: string;
  /** A label only. */
  shortcut?: string;
  /** Nobody waits for it. */
  action: () => unknown;
};

export type PaletteGroup = { title: string; commands: PaletteCommand[] };

/** Nothing is ranked: groups and commands keep the order of the list, so that a row is where it was the last time. */
export function filterPaletteCommands(commands: readonly PaletteCommand[], query: string): PaletteGroup[] {
  const wanted = query.trim() ? query.toLowerCase() : '';
  const groups = new Map<string, PaletteGroup>();
  for (const command of commands) {
    if (![command.title, command.subtitle].some((text) => text?.toLowerCase().includes(wanted))) continue;
    const title = command.category ?? t(wanted ? 'commandPalette.results' : 'commandPalette.general');
    groups.set(title, { title, commands: [...(groups.get(title)?.commands ?? []), command] });
  }
  return [...groups.values()];
}

/** The selection stops at both ends. */
export function nextPaletteIndex(index: number, step: 1 | -1, rowCount: number): number {
  return Math.max(0, Math.min(index + step, rowCount - 1));
}
