/** A small stand-in for the platform around the app: its server, and one computer with its agents. */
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
