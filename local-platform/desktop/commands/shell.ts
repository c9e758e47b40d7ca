import { z } from 'zod';
import { type Commands, command, type HostParts } from '../command';

/** What a browser tab can say truthfully in place of a desktop window. */
export const shellCommands = ({ windows, log }: HostParts): Commands => ({
  frontend_log: command(
    z.object({ message: z.string(), level: z.string().default('info') }),
    ({ message, level }) => log(`App, ${level}: ${message}`),
  ),

  'plugin:event|emit': command(
    z.object({ event: z.string(), payload: z.unknown().optional() }),
    ({ event, payload }) => windows.tell(event, payload ?? null),
  ),

  /** The link that launched a tab is known to its bridge alone. */
  'plugin:deep-link|get_current': () => null,

  'plugin:window|is_maximized': () => false,

  /** There is no native frame to colour, and no notification to hold back. */
  sync_main_window_appearance: () => null,
  update_attention_state: () => null,
});
