import { beforeEach, expect, test } from 'vitest';
import { defaultKeyValueStore } from '@/platform/keyValueStore';
import { composed } from '@/sync/outbox/outbox.fixture';
import { loadSessionDrafts } from '@/sync/settings/persistence';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { createComposerHolder } from './composerHolder';

beforeEach(() => {
  defaultKeyValueStore.clearAll();
  storage.setState(storage.getInitialState(), true);
  storage.getState().applySessions([sessionRow()]);
});

const draft = () => loadSessionDrafts().a ?? '';

test('a draft for which the store has no room stays in the composer, whatever another window saves', () => {
  const composer = createComposerHolder('a');
  const { set } = defaultKeyValueStore;
  defaultKeyValueStore.set = () => {
    throw new Error('The quota has been exceeded');
  };
  try {
    composer.type('long thoughts');
    composer.adoptDraft('from elsewhere');
  } finally {
    defaultKeyValueStore.set = set;
  }
  expect(composer.content().text).toBe('long thoughts');
  composer.saveDraft();
  expect(draft()).toBe('long thoughts');
});

test('a password in a message that comes back shows neither in the composer nor in the draft', () => {
  const composer = createComposerHolder('a');
  const answer = { data: { password: 'open sesame' }, source: { hidden: ['password'] } };
  composer.putBack(composed('m', `Sign in\n\n\`\`\`norvo-submit\n${JSON.stringify(answer)}\n\`\`\``));
  expect(composer.content().text).toContain('"password":"••••••"');
  expect(draft()).toBe(composer.content().text);
});
