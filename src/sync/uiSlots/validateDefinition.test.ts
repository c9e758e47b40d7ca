/*
 * Compares the full list of issues for whole definitions, so that order, path and wording are all
 * fixed by the expectations. The helpers build a valid definition, and each test overrides just
 * the fields that it wants wrong. One large case holds nearly all the rules at once, since
 * validation goes on after an issue.
 */
import { expect, test } from 'vitest';
import { LIMITS, validateDefinition } from './validateDefinition';

const URL_TARGET = { kind: 'url', url: 'https://norvo.example/' };
const entry = (id: unknown, fields: object = {}) => ({
  id,
  title: 'Title',
  slot: 'nav-item',
  target: URL_TARGET,
  ...fields,
});
/**
 * A page may have an empty title, whereas an entry with one is reported.
 */
const page = (id: unknown) => ({ id, title: '' });
const definition = (manifest: object = {}, pages: object = {}) => ({
  manifest: { schemaVersion: 1, slug: 'mine', rev: 0, entries: [], pages: [], ...manifest },
  pages,
});

/** In short: the code's end, the path and what the message says of the value. */
const issuesOf = (value: unknown) =>
  validateDefinition(value).map(({ code, path, message }) => `${code.slice(8)} ${path}: ${message}`);

// The slice takes off the eight characters of "UI_SLOT_" that all codes begin with.
test('a definition with a page and a slot that only another app has is valid', () => {
  const target = { kind: 'page', page: 'a_1' };
  // The slot name only has to be well formed; it isn't looked up among the app's slots. Order and
  // disabled aren't checked, nor are the values of title and updatedAt.
  const entries = [entry('a', { target }), entry('b', { slot: 'watch-face', order: 'any', disabled: 1 })];
  const fields = { title: 5, updatedAt: null, entries, pages: [page('a_1')] };
  expect(issuesOf(definition(fields, { a_1: { html: '' } }))).toEqual([]);
});

test('all that is wrong is listed at once, in one order', () => {
  // Nine pages, one above the limit. "constructor" is a name that every plain object inherits, so
  // it shows that only a body of the definition's own counts. "_a" isn't a valid id, so the entry
  // that opens it below is reported too.
  const pages = [page('big'), page('constructor'), page('_a'), ...Array.from({ length: 6 }, () => page('p'))];
  // Eight entries and 33 more make 41, one above the limit. Of these, 36 count as URL targets:
  // both "a", "local" and the 33. "untitled" is passed over before its target is looked at.
  const entries = [
    entry('a'),
    entry('a', { slot: 'Nav' }),
    entry('memory', { slot: 'chat-header-memory', target: null }),
    entry('page', { target: { kind: 'page', page: '_a' } }),
    entry('local', { target: { kind: 'url', url: 'https://router.local./' } }),
    entry('call', { target: { kind: 'rpc', rpc: 'run' } }),
    entry('object', { target: { kind: { toString: 1 } } }),
    entry('untitled', { title: '' }),
    ...Array.from({ length: 33 }, (_, index) => entry(`n${index}`)),
  ];
  // "é" takes two bytes in UTF-8, so 262,145 of them make 524,290 bytes, two above the limit,
  // though the number of characters is far below it.
  const bodies = { big: { html: 'é'.repeat(LIMITS.maxPageBytes / 2 + 1) }, p: { html: '' } };
  const manifest = { schemaVersion: 2, slug: 'Mine', rev: 0.5, hooks: [], entries, pages };
  // The order is that of the checks: fields and head, the lengths of both lists, each page, each
  // entry, and last the total of URL targets. One entry can give several issues, as entries 1 and
  // 2 do.
  expect(issuesOf(definition(manifest, bodies))).toEqual([
    'SCOPE_NOT_ALLOWED manifest.hooks: field not allowed in a user definition: hooks',
    'SCHEMA manifest.schemaVersion: unsupported schemaVersion',
    'SCHEMA manifest.slug: slug must match [a-z0-9-]{1,32}',
    'SCHEMA manifest.rev: rev must be a non-negative integer',
    'LIMIT manifest.pages: at most 8 pages',
    'LIMIT manifest.entries: at most 40 entries',
    'LIMIT pages.big: page larger than 524288 bytes',
    'PAGE_MISSING pages.constructor: html body missing for page constructor',
    'SCHEMA manifest.pages[2]: page needs id + title',
    'SCHEMA manifest.entries[1]: duplicate entry id a',
    'SCHEMA manifest.entries[1].slot: slot must match [a-z0-9][a-z0-9-]{0,47}',
    'SCOPE_NOT_ALLOWED manifest.entries[2].slot: slot is reserved: chat-header-memory',
    'SCHEMA manifest.entries[2].target: target missing',
    'PAGE_MISSING manifest.entries[3].target.page: target page is not declared',
    'URL_NOT_ALLOWED manifest.entries[4].target.url: only public https URLs are allowed',
    'SCOPE_NOT_ALLOWED manifest.entries[5].target.kind: target kind not allowed: rpc (user definitions have no backend)',
    'SCOPE_NOT_ALLOWED manifest.entries[6].target.kind: target kind not allowed: {"toString":1} (user definitions have no backend)',
    'SCHEMA manifest.entries[7]: entry needs id + title',
    'LIMIT manifest.entries: at most 20 URL targets',
  ]);
});

test('without lists or a manifest there is still an answer', () => {
  expect(issuesOf(definition({ entries: {} }))).toEqual(['SCHEMA manifest: pages/entries must be arrays']);
  // Without a manifest the other checks are not run, so this is the only issue. An array doesn't
  // count as an object.
  for (const value of [null, [], {}, { manifest: [] }]) {
    expect(issuesOf(value)).toEqual(['SCHEMA : definition.manifest missing']);
  }
});
