/** Everything that goes wrong around the account, one thing after another. */
import { setTimeout as pause } from 'node:timers/promises';
import type { LocalPlatform } from '../../local-platform';

type Trouble = { name: string; begin: (platform: LocalPlatform) => Promise<unknown>; lastsMs?: number };

/** Between the end of one trouble and the next, in which the windows may recover. */
const REST_MS = 4000;

const TROUBLES: Trouble[] = [
  { name: 'the network drops', begin: ({ faults }) => faults.cause({ drop: 'network' }) },
  {
    name: 'events come late, twice and out of order',
    begin: ({ faults }) => faults.cause({ pushes: { delayMs: 150, repeat: true, reverse: true } }),
    lastsMs: 8000,
  },
  { name: 'the socket stalls', begin: ({ faults }) => faults.cause({ stall: true }), lastsMs: 6000 },
  {
    name: 'the tokens run out',
    begin: ({ faults }) => faults.cause({ expireTokens: true, drop: 'server' }),
  },
  {
    name: 'the computer is offline',
    begin: ({ faults }) => faults.cause({ machineOffline: true }),
    lastsMs: 5000,
  },
  { name: 'the platform restarts', begin: (platform) => platform.restart() },
  {
    name: 'a message is refused, and the answers to others come late',
    begin: async ({ faults }) => {
      await faults.cause({ answer: { to: 'queue-message', error: 'Not now' } });
      await faults.cause({ answer: { to: 'queue-message', delayMs: 3000, times: 3 } });
    },
  },
  { name: 'the laptop is off', begin: (platform) => platform.switchLaptop(false), lastsMs: 8000 },
  {
    name: 'a token is refused while the network drops',
    begin: ({ faults }) => faults.cause({ refuseTokens: 2, drop: 'network' }),
  },
];

/** Afterwards all is well again. Gives how often each came. */
export async function causeTroubles(platform: LocalPlatform, until: number): Promise<Map<string, number>> {
  const counts = new Map<string, number>();
  for (let index = 0; Date.now() < until; index++) {
    await pause(REST_MS);
    const trouble = TROUBLES[index % TROUBLES.length];
    if (!trouble) break;
    const { name, begin, lastsMs = 0 } = trouble;
    console.log(`${new Date().toISOString().slice(14, 21)} ${name}`);
    await begin(platform);
    await pause(lastsMs);
    await platform.faults.clear();
    await platform.switchLaptop(true);
    counts.set(name, (counts.get(name) ?? 0) + 1);
  }
  return counts;
}
