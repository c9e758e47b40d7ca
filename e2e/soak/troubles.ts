/** Causes every kind of fault around the account, one after another. */
import { setTimeout as pause } from 'node:timers/promises';
import type { LocalPlatform } from '../../local-platform';
import { logLine } from './logLine';

/** A fault without `lastsMs` ends by itself. */
type Trouble = { name: string; begin: (platform: LocalPlatform) => Promise<unknown>; lastsMs?: number };

/** The pause in which the windows recover. */
const REST_MS = 4000;

/**
 * One round runs these in order. The ten rests of 4 s and the 65 s of `lastsMs` make at least 105
 * s, so a run of ten minutes completes five rounds at most, and a run of one minute doesn't reach
 * the later faults.
 */
const TROUBLES: Trouble[] = [
  { name: 'The network drops.', begin: ({ faults }) => faults.cause({ drop: 'network' }) },
  {
    name: 'Events come late, twice and out of order.',
    begin: ({ faults }) => faults.cause({ pushes: { delayMs: 150, repeat: true, reverse: true } }),
    lastsMs: 8000,
  },
  { name: 'The socket stalls.', begin: ({ faults }) => faults.cause({ stall: true }), lastsMs: 6000 },
  {
    name: 'The tokens run out.',
    begin: ({ faults }) => faults.cause({ expireTokens: true, drop: 'server' }),
  },
  {
    name: 'The computer is offline.',
    begin: ({ faults }) => faults.cause({ machineOffline: true }),
    lastsMs: 5000,
  },
  {
    name: 'The computer is away for half a minute.',
    // Must stay well below the 60 s that a writer's press may take, or presses would fail as
    // problems.
    begin: ({ faults }) => faults.cause({ machineOffline: true }),
    lastsMs: 30_000,
  },
  { name: 'The platform restarts.', begin: (platform) => platform.restart() },
  {
    name: 'A message is refused, and the answers to the next come late.',
    begin: async ({ faults }) => {
      await faults.cause({ answer: { to: 'queue-message', error: 'Not now' } });
      await faults.cause({ answer: { to: 'queue-message', delayMs: 3000, times: 3 } });
    },
    lastsMs: 8000,
  },
  { name: 'The laptop is off.', begin: (platform) => platform.switchLaptop(false), lastsMs: 8000 },
  {
    name: 'A token is refused while the network drops.',
    begin: ({ faults }) => faults.cause({ refuseTokens: 2, drop: 'network' }),
  },
];

/** Every fault has ended when this resolves. */
export async function causeTroubles(platform: LocalPlatform, until: number): Promise<void> {
  for (;;) {
    for (const { name, begin, lastsMs = 0 } of TROUBLES) {
      await pause(REST_MS);
      // Checked only between faults, so one that has begun runs to its end. If the half minute
      // begins 1 s before `until`, this resolves about 33 s after it.
      if (Date.now() > until) return;
      logLine(name);
      await begin(platform);
      await pause(lastsMs);
      await platform.faults.clear();
      // Clearing the faults is a separate call from switching the laptop, so both follow each
      // fault, even when the laptop was never off.
      await platform.switchLaptop(true);
    }
  }
}
