/*
 * Checks which rows the settings home lists and how the running version is described. Both
 * functions under test get their facts as arguments, so no module is mocked and each case only
 * changes the facts that it is about.
 */
import { expect, test } from 'vitest';
import { settingsFeatureRows } from './home/settingsFeatureRows';
import { describeRunningVersion } from './runningVersion';

test('the home lists the features of the account, the edition and the device', () => {
  // Starts from facts that allow every row expected below, so a case names only what it takes
  // away.
  const idsFor = (facts: Partial<Parameters<typeof settingsFeatureRows>[0]>) =>
    settingsFeatureRows({
      signedIn: true,
      officialCloud: true,
      consoleLinkAllowed: true,
      hostedMachines: true,
      billed: true,
      phoneUse: true,
      // "cloud-account" is missing here but expected below, so its row must come from the other
      // facts.
      isOffered: (id) => ['hosted-machines', 'account', 'phone-use'].includes(id),
      ...facts,
    }).map(({ id }) => id);
  expect(idsFor({})).toEqual(['cloud-account', 'hosted-machines', 'account', 'phone-use']);
  expect(idsFor({ signedIn: false })).toEqual(['account', 'phone-use']);
  expect(idsFor({ officialCloud: false, phoneUse: false })).toEqual(['hosted-machines', 'account']);
  expect(idsFor({ consoleLinkAllowed: false, hostedMachines: false })).toEqual(['account', 'phone-use']);
});

/**
 * The second case overrides the channel and clears the build, which removes the brackets after
 * 2.3.0.
 */
const PACKAGE = { channel: 'preview', runtimeVersion: '2', packageVersion: '2.3.0', packageBuild: '45' };
const UPDATE_ID = '01234567-89ab-cdef-0123-456789abcdef';

test.each([
  [
    { ...PACKAGE, isEmbedded: true, updateId: null },
    '2.3.1 · Test RC · Embedded · Package 2.3.0 (45)',
    'updateId: embedded (unknown)',
  ],
  [
    { ...PACKAGE, isEmbedded: false, updateId: UPDATE_ID, channel: 'beta', packageBuild: null },
    '2.3.1 · beta · Update 01234567 · Package 2.3.0',
    `updateId: ${UPDATE_ID}`,
  ],
])('the running version has a short and a complete description: %j', (bundle, line, detail) => {
  const described = describeRunningVersion(bundle, '2.3.1');
  expect(described.line).toBe(line);
  // Splitting by line makes each detail match a whole row, in whatever order the rows come.
  expect(described.copyText.split('\n')).toEqual(
    expect.arrayContaining([line, 'codeVersion: 2.3.1', detail, 'runtimeVersion: 2']),
  );
});
