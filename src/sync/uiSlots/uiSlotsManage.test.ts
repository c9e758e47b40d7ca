/*
 * Runs manageUserEntry from intent to outcome with the write to the account's key-value store
 * mocked, then reads what is left in the app's own store. Before each test that store gets one
 * manifest, "garden" at version 5 and rev 3, so a rev of 4 means the change was applied and 3
 * means it was held back. The later tests leave the write aside: one takes an outcome straight to
 * its text, the other fills the store anew and compares it with host plugins in slotDiagnostics.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { setCurrentLanguage } from '@/text';
import { kvMutate } from '../api/apiKv';
import { HostPluginSchema } from '../hostPlugins/hostPlugin';
import { noteAccountChange } from '../server/captureAccount';
import { slotDiagnostics } from './slotDiagnostics';
import { encodeKvValue } from './slotFormat';
import { describeOutcome, manageUserEntry } from './uiSlotsManage';
import { useUiSlotsStore } from './uiSlotsStore';

// Only the write is replaced. The store imports kvList from the same module, so the other exports
// have to stay.
vi.mock('../api/apiKv', async (original) => ({ ...(await original()), kvMutate: vi.fn() }));

const KEY = 'uiplug/v1/garden/manifest';
const URL_TARGET = { kind: 'url', url: 'https://norvo.example' };
/**
 * The given fields are spread last and replace the defaults, which is how the last test swaps the
 * whole list of entries.
 */
const stored = (fields: object = {}) =>
  encodeKvValue({
    schemaVersion: 1,
    rev: 3,
    entries: [{ id: 'moon', title: 'Moon', slot: 'nav-item', target: URL_TARGET }],
    ...fields,
  });
const storedManifest = () => useUiSlotsStore.getState().state.get('garden')?.manifest;
const disable = () => manageUserEntry({ slug: 'garden', entryId: 'moon', action: 'disable' });

beforeEach(() => {
  // replaceAll builds on an empty map, so version 6 left by an earlier test can't make version 5
  // look outdated.
  useUiSlotsStore.getState().replaceAll([{ key: KEY, value: stored(), version: 5 }]);
  vi.mocked(kvMutate).mockReset();
});

test('a change shows once the account has it', async () => {
  // The answer's version 6 is above the stored 5. applyKvChanges would skip a change with a
  // version below the one it has seen.
  vi.mocked(kvMutate).mockResolvedValue({ success: true, results: [{ key: KEY, version: 6 }] });
  expect(describeOutcome(await disable())).toEqual({ kind: 'ok', text: 'Done' });
  expect(storedManifest()).toMatchObject({ rev: 4, entries: [{ id: 'moon', disabled: true }] });
});

test('the user learns that another device has removed the entry, and nothing changes here', async () => {
  // The error carries no value, which accountKvWriter turns into null, the sign of a deleted key.
  // The outcome is then a conflict and not "done", so apply is never called and rev stays 3.
  const errors = [{ key: KEY, error: 'version-mismatch', version: 7 }];
  vi.mocked(kvMutate).mockResolvedValue({ success: false, errors });
  expect(describeOutcome(await disable())).toEqual({
    kind: 'retry',
    text: 'Not saved: the customisation was changed or removed on another device. Your action is kept — retry.',
  });
  expect(storedManifest()).toMatchObject({ rev: 3 });
});

test('an answer that comes after another account has signed in changes nothing', async () => {
  // The account has to change while the write is under way: after manageUserEntry has called
  // captureAccount, and before it asks isCurrent. The write itself succeeds, so only that check
  // keeps rev at 3.
  vi.mocked(kvMutate).mockImplementation(async () => {
    noteAccountChange();
    return { success: true, results: [{ key: KEY, version: 6 }] };
  });
  await disable();
  expect(storedManifest()).toMatchObject({ rev: 3 });
});

test('the texts follow the language of the interface, also on a phone, whose navigator has none', () => {
  vi.stubGlobal('navigator', { product: 'ReactNative' });
  const words = (language: 'en' | 'de' | 'zh-Hant') => {
    setCurrentLanguage(language);
    return describeOutcome({ status: 'done', rev: 1, retried: false, changes: [] }).text;
  };
  // Any language that starts with "zh" gets the Chinese text. German has none of its own here and
  // falls back to English.
  const texts = [words('zh-Hant'), words('de'), words('en')];
  // Undone before the expectation, so that a failure doesn't leave the stub to the next test.
  vi.unstubAllGlobals();
  expect(texts).toEqual(['已完成', 'Done', 'Done']);
});

test('declared entries without a place are listed: those of plugins, then the own ones', () => {
  const plugin = (id: string, fields: object) => HostPluginSchema.parse({ id, ...fields });
  const call = { kind: 'rpc', rpc: 'run' };
  // "b" is stored before "a", yet the expected list has "a" first, so the order doesn't come from
  // arrival. The entry with the id 7 and the disabled one are expected to be left out.
  useUiSlotsStore.getState().replaceAll([
    {
      key: 'uiplug/v1/b/manifest',
      version: 1,
      value: stored({
        entries: [
          { id: 'bare', slot: 'nav-item' },
          { id: 7, slot: 'gate' },
        ],
      }),
    },
    {
      key: 'uiplug/v1/a/manifest',
      version: 1,
      value: stored({
        entries: [
          { id: 'lost', slot: 'gate' },
          { id: 'off', slot: 'gate', disabled: true },
        ],
      }),
    },
  ]);
  // "plus" is missing from the expected list because composer-plus accepts a call, while nav-item
  // doesn't. The slot of "odd" is an object whose toString can't be called, so turning it into a
  // string would throw.
  const entries = [
    { id: 'plus', title: 'Plus', slot: 'composer-plus', target: call },
    { id: 'nav', title: 'Nav', slot: 'nav-item', target: call },
    { id: 'bare', slot: 'nav-item' },
    { id: 'lost', slot: 'gate', target: URL_TARGET },
    { id: 'odd', slot: { toString: 1 } },
  ];
  // The second plugin has the same entries but is switched off, and none of them may be listed.
  const plugins = [plugin('p', { entries }), plugin('off', { entries, enabled: false })];
  const found = slotDiagnostics(useUiSlotsStore.getState().state, plugins);
  expect(found.map(({ owner, entryId, reason }) => [owner, entryId, reason])).toEqual([
    ['p', 'nav', 'target-not-accepted'],
    ['p', 'bare', 'target-not-accepted'],
    ['p', 'lost', 'unregistered'],
    ['p', 'odd', 'unregistered'],
    ['a', 'lost', 'unregistered'],
    ['b', 'bare', 'target-not-accepted'],
  ]);
});
