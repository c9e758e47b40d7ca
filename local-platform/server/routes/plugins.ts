/** The catalogue of host plugins, an index of each plugin's releases, and the archives that machines install. */
import { createHash } from 'node:crypto';
import { json, Refusal, type Route } from '../http';
import { archiveOf, checksumOf, PUBLISHED_PLUGINS } from '../publishedPlugins';

/**
 * Turned into text once, when the module loads, so that the body sent and the hash in the ETag
 * come from the same characters.
 */
const CATALOGUE = JSON.stringify({
  plugins: PUBLISHED_PLUGINS.map(({ id, version, manifest }) => ({
    id,
    latestVersion: version,
    indexEndpoint: `/v1/plugins/${id}/index`,
    manifest,
  })),
});
/**
 * The quotation marks belong to the ETag's syntax. A changed version or manifest gives a new hash,
 * so clients load the catalogue again.
 */
const ETAG = `"${createHash('sha256').update(CATALOGUE).digest('hex')}"`;

function published(id: string) {
  const plugin = PUBLISHED_PLUGINS.find((other) => other.id === id);
  if (!plugin) throw new Refusal(404, { error: `There is no plugin ${id}` });
  return plugin;
}

export const pluginRoutes: Route[] = [
  {
    method: 'GET',
    path: '/v1/plugins',
    // A client that already holds this catalogue gets 304 without a body. The header must equal
    // the ETag exactly; otherwise the full text is sent.
    open: ({ headers }) => ({
      ...(headers['if-none-match'] === ETAG ? { status: 304 } : { body: CATALOGUE }),
      headers: { 'Content-Type': 'application/json', ETag: ETAG },
    }),
  },
  {
    method: 'GET',
    path: '/v1/plugins/{id}/index',
    open: ({ param }) => {
      const plugin = published(param('id'));
      const { id, version } = plugin;
      const downloadEndpoint = `/v1/plugins/${id}/archive`;
      // The checksum is made from the same plugin entry that the archive route serves, so a
      // machine can compare its download with it.
      const archive = { platform: 'all', downloadEndpoint, sha256: checksumOf(plugin) };
      return json({ latestVersion: version, releases: [{ version, platforms: [archive] }] });
    },
  },
  {
    method: 'GET',
    path: '/v1/plugins/{id}/archive',
    open: ({ param }) => ({ body: archiveOf(published(param('id'))) }),
  },
];
