/*
 * Runs a table of payloads through `firstDeepLinkAction` and compares the whole action, with null
 * for payloads that lead nowhere. In a list, entries without a target are passed over and the
 * first one with a target wins.
 */
import { expect, test } from 'vitest';
import { firstDeepLinkAction } from './deepLinkAction';

// `toEqual` ignores undefined properties, so absent hints are left out here. In the last row, the
// empty `machineId` gives way to `machine`, the empty `threadId` yields no hint, and '#end' stays
// out of the query.
test.each([
  [null, null],
  [
    ['no scheme', 7, 'norvo://AUTH/callback?code=1', 'norvo://interact?v=2', 'norvo:///%5Cevil.example'],
    null,
  ],
  [
    ['no scheme', 'norvo-host://plugin-action?machine=m&plugin=p&action=go', 'norvo://session/a'],
    { kind: 'plugin-action', link: { machineId: 'm', pluginId: 'p', action: 'go', params: {} } },
  ],
  ['norvo://', { kind: 'route', route: '/' }],
  [' Norvo:settings ', { kind: 'route', route: '/settings' }],
  ['norvo://authors', { kind: 'route', route: '/authors' }],
  ['norvo://interact?v=1&machine=m&request=r', { kind: 'route', route: '/interact?machine=m&request=r' }],
  ['norvo://session/a/files', { kind: 'route', route: '/session/a/files' }],
  ['norvo://session/search', { kind: 'route', route: '/session/search' }],
  ['edition://session/100%', { kind: 'conversation', sessionId: '100%', hints: {} }],
  [
    'norvo://session/a%20b?machineId=&machine=m&wobbaId=w&threadId=#end',
    { kind: 'conversation', sessionId: 'a b', hints: { machineId: 'm', wobbaId: 'w' } },
  ],
])('%j', (payload, action) => expect(firstDeepLinkAction(payload)).toEqual(action));
