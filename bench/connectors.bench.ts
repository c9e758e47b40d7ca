/** The computations of the connectors hub at each key press in its search, and before its first frame. */
import { configureMobileCacheScope, encodeScopedKey, mobileCacheScope } from '@/sync/cache/cacheScope';
import { getConnectorsSwrDisk } from '@/sync/cache/connectorsCache';
import { buildConnectorEntries } from '@/sync/inbox/connectorEntries';
import { searchEntries } from '@/sync/inbox/connectorSelections';
import { loadPersistedConnectorsSnapshot } from '@/sync/inbox/connectorsSnapshot';
import { growthLine, LINEAR_GROWTH, type Measurement, medianMs } from './measure';

const ROUNDS = 51;
/** Almost the largest allowed snapshot. */
const KEPT_ROWS = 3_000;

/**
 * Passes only the index, from 0, so a row's content depends on its position alone.
 */
const rows = <Row>(count: number, row: (index: number) => Row) =>
  Array.from({ length: count }, (_, index) => row(index));

/**
 * Times building the entries together with searching them, since both run at a key press. The
 * input is made once, outside the measured time.
 */
function searchMs(servers: number, sources: number): Promise<number> {
  const look = { description: 'Brings the garden into your conversations', icon: {} };
  // The factor 7 puts the names out of order without repeating one, as it shares no divisor with
  // the counts in use. Fifty sources are numbered 0, 7, 14 and so on to 49, then 6.
  const input = {
    instances: rows(sources, (index) => ({
      ...look,
      sourceId: `${index}`,
      name: `Mail box ${(index * 7) % sources}`,
      typeLabel: 'Mail connector',
      health: 'ok' as const,
      canUse: true,
    })),
    templates: [],
    mcp: [],
    deviceConnectorsSupported: false,
    devices: [],
    directory: rows(servers, (index) => ({
      id: `docker:${index}`,
      name: `花园 Server ${(index * 7) % servers}`,
      description: look.description,
      verified: false,
    })),
  };
  // The query starts inside a word and runs across a space, as in "Server 4" or "Server 40".
  return medianMs(ROUNDS, () => searchEntries(buildConnectorEntries(input), 'ver 4', () => 'Other'));
}

export const measurements: Measurement[] = [
  {
    name: 'connectors: building and searching 500 servers and 50 sources',
    wanted: LINEAR_GROWTH,
    run: async () => {
      const time = await searchMs(500, 50);
      // Servers and sources both grow fourfold, so their proportion stays the same.
      return [`${time.toFixed(2)} ms`, growthLine(time, await searchMs(2_000, 200))];
    },
  },
  {
    name: 'connectors: reading a snapshot of the largest size',
    wanted: 'at most × 10 of JSON.parse',
    run: async () => {
      // The scope must be set before the snapshot is stored, because the key below is built from
      // it.
      configureMobileCacheScope('https://norvo.example', 'ada');
      const text = JSON.stringify({
        savedAt: Date.now(),
        templates: [],
        subscriptions: rows(KEPT_ROWS, (index) => ({
          id: `source-${index}`,
          displayName: `The mail box number ${index} of the garden`,
          pluginId: 'connectors',
          templateId: 'email',
          externalId: `box-${index}@garden.example`,
        })),
        sourceStatuses: [],
        sourceSessions: [],
      });
      // Stored under the same scope and name that the measured load asks for; with another key,
      // the load would not find this text.
      getConnectorsSwrDisk()?.set(encodeScopedKey([mobileCacheScope(), 'm']), text);
      const time = await medianMs(ROUNDS, () => loadPersistedConnectorsSnapshot('m'));
      // Parsing the same text is the yardstick, which makes the result depend less on the
      // computer's speed: 12 ms against 3 ms gives × 4.0.
      const parsed = await medianMs(ROUNDS, () => JSON.parse(text));
      return [
        `${time.toFixed(2)} ms for ${Math.round(text.length / 1024)} K characters`,
        `× ${(time / parsed).toFixed(1)} of JSON.parse`,
      ];
    },
  },
];
