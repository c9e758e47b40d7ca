/** The releases of host plugins: an index that describes them, and the archives that machines install. */
import { createHash } from 'node:crypto';
import { json, type Route } from '../http';

const VERSION = '1.2.0';

const archiveOf = (pluginId: string) => JSON.stringify({ id: pluginId, version: VERSION });

export const pluginRoutes: Route[] = [
  {
    method: 'GET',
    path: '/v1/plugins/{id}/index',
    open: ({ param }) => {
      const id = param('id');
      const sha256 = createHash('sha256').update(archiveOf(id)).digest('hex');
      const archive = { platform: 'all', downloadEndpoint: `/v1/plugins/${id}/archive`, sha256 };
      return json({ latestVersion: VERSION, releases: [{ version: VERSION, platforms: [archive] }] });
    },
  },
  {
    method: 'GET',
    path: '/v1/plugins/{id}/archive',
    open: ({ param }) => ({ body: archiveOf(param('id')) }),
  },
];
