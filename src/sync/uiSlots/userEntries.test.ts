/*
 * Puts stored manifests and pages through applyKvChanges and checks which entries come out, in
 * which order and with which HTML. Two tables then check the address rules on their own: which URL
 * an entry may open at all, and where a website that is open may go from there.
 */
import { expect, test } from 'vitest';
import { encodeBase64 } from '@/encryption/base64';
import { classifyUrlNavigation, isAllowedHttpsUrl } from './publicAddress';
import { applyKvChanges, entriesForSlot, entryPageHtml, findEntry } from './slotState';

/**
 * Builds the stored form by hand, as JSON in UTF-8 and then base64, so the test pins the format
 * without relying on encodeKvValue.
 */
const stored = (value: object) => encodeBase64(new TextEncoder().encode(JSON.stringify(value)));
const URL_TARGET = { kind: 'url', url: 'https://norvo.example/a' };
const entry = (id: string, fields: object = {}) => ({
  id,
  title: id,
  slot: 'composer-plus',
  target: URL_TARGET,
  ...fields,
});
/**
 * Entries and pages are of unknown type so that a test can store something malformed, such as a
 * string in place of the list.
 */
const manifest = (slug: string, entries: unknown, pages: unknown = []) => ({
  key: `uiplug/v1/${slug}/manifest`,
  version: 1,
  value: stored({ schemaVersion: 1, slug, entries, pages }),
});

test('of the stored entries only those are shown that can be opened', () => {
  const page = { kind: 'page', page: 'index' };
  // Each entry of "a" left out fails for one reason. "undeclared" has HTML but no declaration,
  // "without-html" the reverse, and "call" is refused although the slot takes calls, since the
  // user's entries have no plugin. The text that "c" has for a list counts as no entries.
  const slots = applyKvChanges(new Map(), [
    manifest('b', [entry('same'), entry('first', { order: 1 })]),
    manifest(
      'a',
      [
        entry('same'),
        entry('page', { target: page }),
        entry('undeclared', { target: { ...page, page: 'other' } }),
        entry('without-html', { target: { ...page, page: 'empty' } }),
        entry('off', { disabled: true }),
        entry('Capital'),
        entry('call', { target: { kind: 'rpc', rpc: 'run' } }),
        entry('local', { target: { ...URL_TARGET, url: 'https://router.local' } }),
        entry('elsewhere', { slot: 'no-such-slot' }),
        null,
      ],
      [{ id: 'index' }, { id: 'empty' }],
    ),
    manifest('c', 'no list'),
    ...['index', 'other'].map((id) => ({
      key: `uiplug/v1/a/page/${id}`,
      version: 1,
      value: stored({ html: `<p>${id}` }),
    })),
  ]);
  const shown = entriesForSlot(slots, 'composer-plus').map(({ slug, entry: { id } }) => `${slug}/${id}`);
  // "b/first" leads because it has an order. The others have none and follow by slug, then as
  // declared: "a/same" stays before "a/page", so ids don't decide.
  expect(shown).toEqual(['b/first', 'a/same', 'a/page', 'b/same']);
  const found = findEntry(slots, 'a', 'page');
  expect(found && entryPageHtml(slots, found)).toBe('<p>index');
  // A disabled entry and an unknown slug give the same null.
  expect([findEntry(slots, 'a', 'off'), findEntry(slots, 'none', 'page')]).toEqual([null, null]);
});

// A trailing dot doesn't change which host is meant, so both spellings are refused. URL parsing
// reads 0x7f000001 as 127.0.0.1. The long address has 22 characters before its 2048 letters, 2070
// in all.
test.each([
  ['https://norvo.example/path?a=b', true],
  ['http://norvo.example', false],
  ['https://user@norvo.example', false],
  ['https://localhost', false],
  ['https://localhost./', false],
  ['https://printer.local', false],
  ['https://printer.local./', false],
  ['https://a.localhost', false],
  ['https://[2001:db8::1]', false],
  ['https://192.168.1.1', false],
  ['https://0x7f000001', false],
  ['https://intranet', false],
  [`https://norvo.example/${'a'.repeat(2048)}`, false],
  ['norvo.example', false],
])('%.40s can be opened: %s', (url, allowed) => {
  expect(isAllowedHttpsUrl(url)).toBe(allowed);
});

test.each([
  ['https://norvo.example/other', 'allow'],
  ['https://www.norvo.example', 'external'],
  ['http://norvo.example', 'block'],
  ['javascript:alert(1)', 'block'],
  ['', 'block'],
])('a website that goes to “%s”: %s', (requested, outcome) => {
  expect(classifyUrlNavigation('https://norvo.example/start', requested)).toBe(outcome);
});
