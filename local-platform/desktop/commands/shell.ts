import { z } from 'zod';
import { type Commands, command, type HostParts } from '../command';

/** The commands of a desktop window that a browser tab can answer truthfully. */
export const shellCommands = ({ windows, log }: HostParts): Commands => ({
  frontend_log: command(
    z.object({ message: z.string(), level: z.string().default('info') }),
    ({ message, level }) => {
      // The rest would bury the addresses printed at the start. The app's own log screen shows all of it.
      if (level === 'warn' || level === 'error') log(`App, ${level}: ${message}`);
    },
  ),

  'plugin:event|emit': command(
    z.object({ event: z.string(), payload: z.unknown().optional() }),
    ({ event, payload }) => windows.emit(event, payload ?? null),
  ),

  /** Only the tab's bridge knows the link that launched it. */
  'plugin:deep-link|get_current': () => null,

  'plugin:window|is_maximized': () => false,

  /** A browser tab has no native frame to colour, and no notifications to suppress. */
  sync_main_window_appearance: () => null,
  update_attention_state: () => null,
});
