/*
 * Checks how registrations are grouped into computers, how the list is ordered and filtered, and
 * which texts a row shows. The grouping test passes a fixed time, so its ages are exact, while the
 * list test uses the real clock because machineListGroups takes no time. Both build their rows
 * from the same base metadata and override only what should set a machine apart.
 */
import { expect, test } from 'vitest';
import { machineRow } from '@/sync/personas/personas.fixture';
import { machineListGroups, machineListSubtitle } from './list/machineListRules';
import { getVisibleSettingsMachines, groupMachineIdentities } from './machineIdentity';
import { getMachineSubtitle, getMachineTitle } from './machineTexts';

const NOW = 1_000_000;
const computer = {
  host: 'desk',
  platform: 'linux',
  homeDir: '/home/ada',
  pelluCliVersion: '1',
  pelluHomeDir: '',
};

/**
 * With the default {}, machines get identical host, platform and homeDir, and so the same key.
 * Passing null keeps the metadata null, which makes the grouping fall back to the id.
 */
const machine = (id: string, seenAgoMs: number, metadata: Partial<typeof computer> | null = {}) => ({
  id,
  active: true,
  activeAt: NOW - seenAgoMs,
  metadata: metadata && { ...computer, ...metadata },
});

test('registrations of one computer form a group, represented by the one that is online', () => {
  const machines = [
    machine('gone', 200_000, { host: ' desk ' }),
    machine('unreadable', 0, null),
    machine('older', 50),
    machine('homeless', 0, { homeDir: ' ' }),
    machine('newer', 10),
    machine('homeless too', 0, { homeDir: ' ' }),
    machine('local', 300_000),
  ];
  // The first group is ordered by reachability, then by the latest activity. "local" was seen 300
  // seconds ago and "gone" 200, yet "local" comes first because this device's own machine counts
  // as reachable. The host " desk " is trimmed and matches "desk". A blank homeDir gives no key,
  // so the two homeless machines stay apart.
  const ids = groupMachineIdentities(machines, 'local', NOW).map(({ primary, history }) =>
    [primary, ...history].map(({ id }) => id),
  );
  expect(ids).toEqual([['newer', 'older', 'local', 'gone'], ['unreadable'], ['homeless'], ['homeless too']]);
});

test('without an account only the machine of this device is listed, once it is known', () => {
  const machines = [machine('a', 0), machine('b', 0)];
  const visible = (signedIn: boolean, localId: string | null) =>
    getVisibleSettingsMachines(machines, signedIn, localId).map(({ id }) => id);
  // While the local id is still null there is nothing to filter by, so the full list stays even
  // without an account.
  expect([visible(true, 'a'), visible(false, 'a'), visible(false, null)]).toEqual([
    ['a', 'b'],
    ['a'],
    ['a', 'b'],
  ]);
});

// The host appears in the subtitle only if a display name differs from it. Without a display name
// or host, the title is the first eight characters of the id.
test.each([
  [{}, 'desk', 'Remote connection • linux • offline'],
  [{ displayName: 'desk' }, 'desk', 'Remote connection • linux • offline'],
  [{ displayName: 'Big' }, 'Big', 'Remote connection • desk • linux • offline'],
  [{ displayName: 'Big', host: '' }, 'Big', 'Remote connection • unknown • linux • offline'],
  [{ host: '', platform: '' }, '12345678', 'Remote connection • offline'],
])('a machine with %j is called %s', (own, title, subtitle) => {
  const row = { ...machineRow('1234567890'), metadata: { ...computer, ...own } };
  const state = { isLocal: false, presence: 'offline' } as const;
  expect([getMachineTitle(row), getMachineSubtitle(row, state)]).toEqual([title, subtitle]);
});

test('the list contains each computer once: first those that are online, then by name', () => {
  // The host defaults to the id, which makes each row its own computer. Row 5 passes the host "4"
  // and therefore joins the group of row 4.
  const row = (id: string, displayName: string, isOnline: boolean, host = id) => ({
    ...machineRow(id),
    active: isOnline,
    activeAt: isOnline ? Date.now() : 0,
    metadata: { ...computer, host, displayName },
  });
  const machines = [
    row('1', 'éclair', true),
    row('2', 'Zoo', true),
    row('3', 'apple', false),
    row('4', 'Door', true),
    row('5', 'old Door', false, '4'),
    row('local', 'Yard', false),
  ];
  const groups = machineListGroups(machines, 'local');
  // "Yard" is inactive but is the local machine, so it ranks with the online ones and sorts
  // between "éclair" and "Zoo". "apple" is alphabetically first but unreachable, so it comes last.
  expect(groups.map(({ primary }) => primary.metadata?.displayName)).toEqual([
    'Door',
    'éclair',
    'Yard',
    'Zoo',
    'apple',
  ]);
  expect(groups[0]?.history.map(({ id }) => id)).toEqual(['5']);
  const [zoo] = machines.slice(1);
  expect(zoo && machineListSubtitle(zoo, 'local', 'online')).toBe('Remote machine • 2 • linux • online');
});
