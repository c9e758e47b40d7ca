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

test.each([
  [{}, 'Clover', 'Email connector · Mounted in Clover'],
  // The conversation has no name that the user would know.
  [{}, undefined, 'Email connector · Receives messages'],
  [{ unmounted: true }, undefined, 'Email connector · Not mounted'],
])('says where the messages of a connector arrive', (change, conversation, subtitle) => {
  expect(connectorSubtitle({ ...SOURCE, ...change }, [], conversation)).toBe(subtitle);
});
