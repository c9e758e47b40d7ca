/*
 * Gathers the command families into one map from name to command. Each call builds the families
 * anew, so what a family keeps in its closure lives as long as that map.
 */
import type { Command, HostParts } from '../command';
import { credentialCommands } from './credentials';
import { daemonCommands } from './daemon';
import { loopbackCommands } from './loopback';
import { messageCommands } from './messages';
import { openWithCommands } from './openWith';
import { paneCommands } from './pane';
import { serverCommands } from './server';
import { shellCommands } from './shell';
import { updateCommands } from './updates';

/**
 * If two families shared a name, the later one would win.
 */
const FAMILIES = [
  credentialCommands,
  daemonCommands,
  loopbackCommands,
  messageCommands,
  openWithCommands,
  paneCommands,
  serverCommands,
  shellCommands,
  updateCommands,
];

/** Every command that the desktop host knows, by its name. */
export const allCommands = (parts: HostParts): Map<string, Command> =>
  new Map(FAMILIES.flatMap((family) => Object.entries(family(parts))));
