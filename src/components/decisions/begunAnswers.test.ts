/*
 * Checks that begun answers come back after a reload and are dropped once their request ends. Each
 * test imports the stores afresh, so between two loads only what was written to the key-value
 * store can carry over.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { testCard, wireQuestionCard } from '@/attention/cards.fixture';
import { defaultKeyValueStore } from '@/platform/keyValueStore';

/** Loads the stores as a reloaded page does. */
async function reload() {
  // Without this the imports would give the cached modules, whose memory still holds the answers,
  // and the test would pass with nothing stored.
  vi.resetModules();
  const { useInlineChoiceComposerStore, ...composer } = await import('./inlineChoiceComposerStore');
  const { keepQuestionDrafts, useQuestionDraftStore } = await import('./questionDrafts');
  const { useDecisionDockStore: dock } = await import('@/attention/decisionDockStore');
  return {
    choices: useInlineChoiceComposerStore.getState,
    composer,
    keepQuestionDrafts,
    useQuestionDraftStore,
    dock,
  };
}

const picked = new Map([['q', { selected: ['A'], otherOpen: false, other: '' }]]);
const written = new Map([['q', { selected: [], other: 'Roses', note: '' }]]);

beforeEach(() => defaultKeyValueStore.clearAll());

test('begun answers outlive a reload, and what the composer answers is marked as restored', async () => {
  const before = await reload();
  before.choices().setDrafts('c1', picked);
  before.keepQuestionDrafts('c1', written);
  // Both conversations quote the same card, but s2 stops, so one target is expected after the
  // reload.
  before.composer.quoteCard('s1', 'c1');
  before.composer.quoteCard('s2', 'c1');
  before.choices().stopAnswering('s2');

  const after = await reload();
  expect(after.choices().drafts).toEqual(new Map([['c1', picked]]));
  expect(after.useQuestionDraftStore.getState()).toEqual(new Map([['c1', written]]));
  const target = after.choices().answering.get('s1');
  expect(after.choices().answering.size).toBe(1);
  expect(target).toMatchObject({ cardId: 'c1' });
  expect(target && after.composer.isRestored('s1', target)).toBe(true);
});

test('those of a request that has ended are forgotten', async () => {
  const { choices, keepQuestionDrafts, dock } = await reload();
  // Choices for c1 and c2 and a written answer for c1 make the three keys counted below.
  for (const id of ['c1', 'c2']) choices().setDrafts(id, picked);
  keepQuestionDrafts('c1', written);
  const card = testCard(wireQuestionCard({ id: 'q' }));
  dock.setState({ cards: [card] });
  expect(defaultKeyValueStore.getAllKeys()).toHaveLength(3);
  // The copy is a new object that is no longer live, which the subscription takes as just ended.
  // It deletes both forms for c1 and leaves c2.
  dock.setState({ cards: [{ ...card, status: 'answered' }] });
  expect(defaultKeyValueStore.getAllKeys()).toEqual(['begun-answer/choices/c2']);
});
