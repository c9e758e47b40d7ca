/** The signed defaults that a private server publishes for its clients. */
import { sign } from 'node:crypto';
import { json, type Route } from '../http';
import type { Services } from '../services';

const LIFE_MS = 86_400_000;

export function clientConfigRoutes({ clientConfigKey }: Services): Route[] {
  return [
    {
      method: 'GET',
      path: '/public/client-config',
      open: ({ headers }) => {
        if (!clientConfigKey) return { status: 204 };
        const payload = defaultsFor(`http://${headers.host}`);
        const signature = sign(null, Buffer.from(JSON.stringify(payload)), clientConfigKey).toString(
          'base64',
        );
        return json({ algorithm: 'Ed25519', keyId: 'local', signature, payload });
      },
    },
  ];
}

/** All members are in alphabetical order, so that the plain JSON is the canonical form that is signed. */
function defaultsFor(origin: string) {
  return {
    audience: origin,
    expiresAt: new Date(Date.now() + LIFE_MS).toISOString(),
    issuedAt: new Date().toISOString(),
    marketplaces: { plugins: `${origin}/marketplace/plugins` },
    models: [{ id: 'stand-in', name: 'Stand-in', provider: 'local', transport: 'proxy' }],
    schemaVersion: 1,
  };
}
