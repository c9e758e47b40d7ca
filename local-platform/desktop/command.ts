import { z } from 'zod';
import { OperationError } from '../contract';
import type { Services } from '../server/services';
import type { DesktopWindows } from './windows';

/** Everything that commands work with. */
export type HostParts = Services & { windows: DesktopWindows };

/** The window that sent the command. */
export type Caller = {
  id: string;
  /** The origin of the window's page, which is this server. */
  origin: string;
};

/** A command as a page calls it. */
export type Command = (args: unknown, caller: Caller) => unknown;

/** One family of commands by name. */
export type Commands = Record<string, Command>;

export const command =
  <S extends z.ZodType>(shape: S, run: (args: z.output<S>, caller: Caller) => unknown): Command =>
  (args, caller) => {
    const result = shape.safeParse(args);
    if (!result.success) throw new OperationError(z.prettifyError(result.error));
    return run(result.data, caller);
  };
