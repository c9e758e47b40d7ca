import { z } from 'zod';
import { OperationError } from '../contract';
import type { Services } from '../server/services';
import type { DesktopWindows } from './windows';

/** Everything that commands work with. */
export type HostParts = Services & { windows: DesktopWindows };

/** A command as a page calls it; the origin is that of the page, and so this server's. */
export type Command = (args: unknown, origin: string) => unknown;

/** One family of commands by name. */
export type Commands = Record<string, Command>;

export const command =
  <S extends z.ZodType>(shape: S, run: (args: z.output<S>, origin: string) => unknown): Command =>
  (args, origin) => {
    const result = shape.safeParse(args);
    if (!result.success) throw new OperationError(z.prettifyError(result.error));
    return run(result.data, origin);
  };
