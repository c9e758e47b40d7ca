/** Filters the command palette's commands by a query, and groups them. */
import type { IconName } from '@/components/ui/icons/Icon';
import { t } from '@/text';

export type PaletteCommand = {
  id: string;
  title: string;
  subtitle?: string;
  icon?: IconName;
  /** The heading under which the command is listed. */
  category?: string;
  /** Only displayed; it binds no key. */
  shortcut?: string;
  /** The palette doesn't await the result. */
  action: () => unknown;
};

export type PaletteGroup = { title: string; commands: PaletteCommand[] };

/** Results are not ranked: groups and commands keep their order, so that a command is always in the same place. */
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

/** The selection stops at both ends of the list. */
export function nextPaletteIndex(index: number, step: 1 | -1, rowCount: number): number {
  return Math.max(0, Math.min(index + step, rowCount - 1));
}
