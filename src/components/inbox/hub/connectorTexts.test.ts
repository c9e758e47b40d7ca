import { expect, test } from 'vitest';
import type { ConnectorEntry } from '@/sync/inbox/connectorEntries';
import { connectorSubtitle } from './connectorTexts';

const SOURCE: ConnectorEntry = {
  id: 'instance:post',
  tier: 'instance',
  name: 'Post',
  typeLabel: 'Email connector',
  description: '',
  category: 'communication',
  icon: {},
  abilities: { use: false, receive: true },
  state: 'connected',
  recommended: false,
  verified: true,
  backing: { kind: 'inbox-instance', sourceId: 'post' },
};

test.each<[Partial<ConnectorEntry>, string]>([
  [{}, 'Email connector · Receives messages'],
  [{ unmounted: true }, 'Email connector · Not mounted · Receives messages'],
  [
    {
      tier: 'definition',
      description: 'Finds notes.',
      abilities: { use: true, receive: true },
      verified: false,
    },
    'Finds notes. · Usable · Receives messages · Unverified',
  ],
])('the subtitle says what a connector is and does', (change, subtitle) => {
  expect(connectorSubtitle({ ...SOURCE, ...change }, [])).toBe(subtitle);
});
