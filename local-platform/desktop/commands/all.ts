import type { Command, HostParts } from '../command';
import { credentialCommands } from './credentials';
import { daemonCommands } from './daemon';
import { messageCommands } from './messages';
import { serverCommands } from './server';
import { shellCommands } from './shell';

const FAMILIES = [credentialCommands, daemonCommands, messageCommands, serverCommands, shellCommands];

/** Every command that the desktop host knows, by its name. */
export const allCommands = (parts: HostParts): Map<string, Command> =>
  new Map(FAMILIES.flatMap((family) => Object.entries(family(parts))));
