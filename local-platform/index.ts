/**
 * A small stand-in for the platform around the app: its server, one computer with its agents, and the desktop host. It
 * knows the app only by what goes over the wire, and logs by name what it can't answer.
 *
 * - `server/`: accounts, tokens, HTTP, the socket, rented machines, other people, and faults on demand.
 * - `machine/`: sessions and their transcripts, the operations, the agent and what it can show.
 * - `desktop/`: the commands of the desktop host, for pages opened at `/desktop`.
 *
 * A new route, operation, command or show of the agent is one entry in the table of its family.
 */
import { startMachine } from './machine/machine';
import { addOnlyModel } from './machine/operations/models';
import { type LocalPlatform, type PlatformOptions, startPlatform } from './server/platform';

export type { LocalPlatform, PlatformOptions };

export function startLocalPlatform(options: PlatformOptions = {}): Promise<LocalPlatform> {
  return startPlatform(options, (machine) => {
    if (options.buildSettings?.NORVO_BUILD_VARIANT === 'vessu') addOnlyModel(machine.store);
    return startMachine(machine);
  });
}
