/** The objects that `environment.ts` passes into the app's sandbox. */
import type WebSocket from 'ws';
import type { LocalPlatform } from '../../local-platform';

type Outside = {
  /** Each test file has a platform of its own, which doesn't exist yet while the set-up files run. */
  platform: LocalPlatform;
  network: { fetch: typeof fetch; AbortController: typeof AbortController; WebSocket: typeof WebSocket };
};

export const outside: Outside = Reflect.get(globalThis, 'outside');
