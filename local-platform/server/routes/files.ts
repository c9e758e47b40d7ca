/** The files that the server stores for messages. Here these are the samples. */
import { mimeOf } from '../../machine/files/browse';
import { readSample, sampleNameOf } from '../../samples';
import { json, type Route } from '../http';
import type { Services } from '../services';

const LIFE_MS = 3_600_000;

export const fileRoutes = ({ relay }: Services): Route[] => [
  {
    method: 'GET',
    path: '/v1/files/{id}/download',
    signedIn: ({ param }) => {
      const name = sampleNameOf(param('id'));
      const bytes = readSample(name);
      if (!bytes) return json({ error: 'Not found' }, 404);
      return json({ url: relay.offer(bytes, mimeOf(name)), expiresAt: Date.now() + LIFE_MS });
    },
  },
];
