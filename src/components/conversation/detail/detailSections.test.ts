/*
 * Checks which tabs the panel of a conversation has, which of them it opens with, and where the
 * controls in the header lead. Tab lists are compared as strings joined by spaces, so the order of
 * the tabs matters as much as their presence. The cases for the opening tab first build the list
 * from the machine's capabilities and then pass it to the choice, so both functions are tested
 * together.
 */
import { expect, test } from 'vitest';
import {
  conversationDetailSections,
  type DetailFocus,
  detailJump,
  initialDetailSection,
} from './detailSections';

const sectionsOf = (isWobbaMain: boolean, workItems: boolean, profileCapable: boolean) =>
  conversationDetailSections({ isWobbaMain, workItems, profileCapable }).join(' ');

test('the tabs of a panel depend on the persona and on the capabilities of its machine', () => {
  expect([
    sectionsOf(false, true, true),
    sectionsOf(true, true, true),
    sectionsOf(true, true, false),
    sectionsOf(true, false, true),
    sectionsOf(true, false, false),
  ]).toEqual([
    'progress overview products settings',
    'progress overview products memory schedule settings',
    'progress overview products schedule settings',
    'activity overview decisions todos products memory schedule settings',
    'overview decisions todos products schedule settings',
  ]);
});

const NEW = { workItems: true, profileCapable: false };
const OLD = { workItems: false, profileCapable: false };
const OLD_WITH_MEMORY = { workItems: false, profileCapable: true };

// A row holds the machine, the requested tab, the focus, the number of open cards and the expected
// tab. The third row asks for memory on a machine without it and gets progress, which stands in
// for any missing tab where it exists. 'Settings' with a capital letter matches no tab, so the one
// open card decides and decisions opens.
test.each<[typeof NEW, string | undefined, DetailFocus | undefined, number, string]>([
  [NEW, undefined, undefined, 3, 'progress'],
  [NEW, 'products', undefined, 0, 'products'],
  [NEW, 'memory', undefined, 0, 'progress'],
  [OLD, 'progress', 'running', 0, 'overview'],
  [OLD, 'progress', 'running', 2, 'decisions'],
  [OLD, 'progress', 'waiting', 0, 'decisions'],
  [OLD, 'activity', 'waiting', 0, 'decisions'],
  [OLD, 'memory', undefined, 0, 'overview'],
  [OLD, 'Settings', undefined, 1, 'decisions'],
  [OLD_WITH_MEMORY, 'progress', 'running', 2, 'activity'],
  [OLD_WITH_MEMORY, undefined, undefined, 0, 'activity'],
])('%j, asked for %s (%s) with %i open cards, opens %s', (machine, requested, focus, pending, opened) => {
  const sections = conversationDetailSections({ isWobbaMain: true, ...machine });
  expect(initialDetailSection(sections, requested, pending, focus)).toBe(opened);
});

test.each([
  ['entry', 2, false, { section: 'progress', focus: 'waiting' }],
  ['entry', 0, true, { section: 'progress' }],
  ['avatar', 2, true, { section: 'progress', focus: 'waiting' }],
  ['avatar', 0, true, { section: 'memory' }],
  ['avatar', 0, false, {}],
] as const)(
  "the header's %s, with %i requests waiting and news of the memory %s, leads to %j",
  (trigger, pending, hasNews, place) => {
    // The strict comparison also rejects a `focus` that is present but undefined, so a jump
    // without a focus has to leave the key out.
    expect(detailJump(trigger, pending, hasNews)).toStrictEqual(place);
  },
);
